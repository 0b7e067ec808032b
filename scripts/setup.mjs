// Runs before the other scripts of package.json and installs packages when they are missing or stale. What else one needs
// stands on its command line: `dictionary` builds the dictionary files, `browser` gets a Chromium when none is found,
// `bench` installs the benchmark's packages. It may use nothing but Node's own modules.
import { execSync } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { findBrowser, unpacked } from './browser.mjs'
import { ensureDictionary } from './dictionary/ensure.mjs'
import { install } from './install.mjs'

const root = join(import.meta.dirname, '..')
const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node.js 20.19 or newer is needed; this is ${process.version}.`)
  process.exit(1)
}

/** Only one set-up at a time: `npm start` and `npm test` may be started together. */
async function locked(work) {
  const lock = join(root, '.setup-lock')
  for (let attempt = 0; ; attempt++) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' })
      break
    } catch {
      try {
        process.kill(Number(readFileSync(lock, 'utf8')) || process.pid, 0) // throws when that process is gone
        if (attempt === 0) console.log(`Another set-up is at work. If none is, delete ${lock}`)
        await new Promise((done) => setTimeout(done, 300))
      } catch {
        rmSync(lock, { force: true })
      }
    }
  }
  process.once('exit', () => rmSync(lock, { force: true }))
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit(1))
  await work()
}

async function getBrowser() {
  if (process.platform !== 'linux' || process.arch !== 'x64') {
    execSync('npx playwright install chromium', { cwd: root, stdio: 'inherit' })
    return
  }
  const folder = join(root, 'browser')
  install(folder)
  const cache = join(folder, '.cache')
  rmSync(cache, { recursive: true, force: true })
  mkdirSync(cache, { recursive: true })
  process.env.TMPDIR = cache // where the package unpacks to
  process.env.CODEBUILD_BUILD_IMAGE = 'nodejs20' // makes it unpack its own libnss3, libnspr4 and libexpat too
  const pack = await import(pathToFileURL(join(folder, 'node_modules/@sparticuz/chromium/build/esm/index.js')).href)
  await pack.default.executablePath()
  // The package looks for its fonts elsewhere; without any, nothing that is written has a size.
  const folders = [join(cache, 'fonts'), '/usr/share/fonts'].map((path) => `<dir>${path}</dir>`).join('')
  writeFileSync(
    join(cache, 'fonts/fonts.conf'),
    `<?xml version="1.0"?><fontconfig>${folders}<cachedir>${join(cache, 'fonts-cache')}</cachedir></fontconfig>\n`,
  )
  // Last, since it says that the browser is whole.
  writeFileSync(
    unpacked,
    `#!/bin/sh
D=$(dirname "$0")
export LD_LIBRARY_PATH="$D/al2023/lib\${LD_LIBRARY_PATH:+:$LD_LIBRARY_PATH}" FONTCONFIG_PATH="$D/fonts"
exec "$D/chromium" "$@"
`,
    { mode: 0o755 },
  )
}

const needs = process.argv.slice(2)
try {
  await locked(async () => {
    install(root)
    if (needs.includes('dictionary')) ensureDictionary()
    if (needs.includes('browser') && !findBrowser()) await getBrowser()
    if (needs.includes('bench')) install(join(root, 'scripts/bench'), true)
  })
} catch (error) {
  // What failed has said why.
  console.error(`The set-up isn't finished; the next start goes on with it. ${error.message}`)
  process.exitCode = 1
}
