import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

/** Services that answer on the page's own origin: nothing of theirs is kept here. */
const services = ['/api/', '/bff/', '/voices/', '/data/', '/upload/', '/assets-host/', '/standins/', '/ws']

/**
 * Ways of the database engine that the app doesn't go, the clients of services that are reached online or not at all, and
 * the font of PDFs, which is kept from the first one on.
 */
const unneeded = /^sw\.js$|\.map$|^\.|^NotoSansSC-|^sqlite3-(worker1|opfs-async-proxy)-|^(sentry|sensors)Client-/

const source = (scripts: string[], files: string[], version: string) => `const CACHE = 'app-${version}'
const SCRIPTS = ${JSON.stringify(scripts)}
const FILES = ${JSON.stringify(files)}
const SERVICES = ${JSON.stringify(services)}
importScripts('/reminders.js', '/messages.js')

self.addEventListener('install', (event) => event.waitUntil((async () => {
  const cache = await caches.open(CACHE)
  // Asks whether a file has changed, and fetches only those that have.
  const ask = (file) => new Request(file, { cache: 'no-cache' })
  for (const script of SCRIPTS) await cache.add(ask(script)) // on a slow network, the next page would wait for all pictures
  await cache.addAll(FILES.map(ask))
  await self.skipWaiting()
})()))

self.addEventListener('activate', (event) => event.waitUntil((async () => {
  // An app that is still open goes on with the files of the version before.
  const versions = (await caches.keys()).filter((name) => name.startsWith('app-') && name !== CACHE)
  for (const name of versions.slice(0, -1)) await caches.delete(name)
  await self.clients.claim()
})()))

self.addEventListener('fetch', (event) => {
  const address = new URL(event.request.url)
  if (event.request.method !== 'GET' || address.origin !== location.origin) return
  if (SERVICES.some((path) => address.pathname.startsWith(path))) return
  const isPage = event.request.mode === 'navigate' && !address.pathname.endsWith('.html') // documents stand for themselves
  event.respondWith(answer(event.request, isPage ? '/' : address.pathname))
})

// Media elements can only seek in 206 answers, and a cache holds whole files.
async function answer(request, key) {
  const hit = (await (await caches.open(CACHE)).match(key)) ?? (await caches.match(key))
  const range = /^bytes=(\\d+)-(\\d*)$/.exec(request.headers.get('range') ?? '')
  if (!hit) return fetch(request)
  if (!range) return hit
  const all = await hit.blob()
  const from = Number(range[1])
  const to = range[2] ? Math.min(Number(range[2]), all.size - 1) : all.size - 1
  return new Response(all.slice(from, to + 1), { status: 206, headers: {
    'content-type': hit.headers.get('content-type') ?? '',
    'content-range': \`bytes \${from}-\${to}/\${all.size}\`,
    'content-length': String(to - from + 1),
  } })
}
`

/**
 * Writes sw.js beside the built app: it keeps every built file when it is installed and answers with those from then on.
 *
 * @param first the names of the scripts that it fetches before all else, in this order.
 */
export function serviceWorker(first: readonly string[]): Plugin {
  let folder = 'dist'
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(config) {
      folder = resolve(config.root, config.build.outDir)
    },
    writeBundle() {
      const hash = createHash('sha256')
      const files = readdirSync(folder, { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile() && !unneeded.test(entry.name))
        .map((entry) => join(entry.parentPath, entry.name))
        .sort()
      for (const file of files) hash.update(file).update(readFileSync(file))
      const addresses = files.map((file) =>
        file
          .slice(folder.length)
          .replaceAll('\\', '/')
          .replace(/\/index\.html$/, '/'),
      )
      const scripts = first.flatMap((name) => addresses.filter((address) => address.startsWith(`/assets/${name}-`)))
      const others = addresses.filter((address) => !scripts.includes(address))
      writeFileSync(join(folder, 'sw.js'), source(scripts, others, hash.digest('hex').slice(0, 12)))
    },
  }
}
