import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

/** Larger pages wait for their first visit, or for the service worker. */
const largestPage = 64 * 1024

/** The way back and the player's controls: on a slow network these buttons would stay blank for a second. */
const icons = readdirSync(join(import.meta.dirname, '../public/assets/images/icons'))
  .filter((name) => /^ic_(back|glossary)_/.test(name))
  .map((name) => `assets/images/icons/${name}`)

/**
 * Lets the browser paint `index.html` as soon as it arrives, before the style sheets, and fetch the small pages after
 * the first one, so that none opens empty.
 */
export function fastStart(): Plugin {
  return {
    name: 'fast-start',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {}, chunk: start }) {
        /** A script with all that it needs. */
        const filesOf = (name: string, files = new Set<string>()): Set<string> => {
          const chunk = bundle[name]
          if (chunk?.type !== 'chunk' || files.has(name)) return files
          files.add(name)
          for (const sheet of chunk.viteMetadata?.importedCss ?? []) files.add(sheet)
          for (const other of chunk.imports) filesOf(other, files)
          return files
        }
        const size = (name: string) => {
          const file = bundle[name]
          return gzipSync(file?.type === 'chunk' ? file.code : (file?.source ?? '')).length
        }
        const first = filesOf(start?.fileName ?? '')
        const pages = Object.values(bundle).flatMap((chunk) => {
          if (chunk.type !== 'chunk' || !chunk.isDynamicEntry || !chunk.name.endsWith('Page')) return []
          const files = [...filesOf(chunk.fileName)].filter((file) => !first.has(file))
          return files.reduce((sum, file) => sum + size(file), 0) > largestPage ? [] : files
        })

        const sheets = html.match(/ *<link rel="stylesheet"[^>]*>\n/g) ?? []
        const body = `${sheets.join('')}    <script>
      // In the head they stand before the sheets of the pages, which change what these say.
      for (const sheet of document.querySelectorAll('body > link')) {
        const first = sheet.cloneNode()
        first.onload = () => sheet.remove()
        document.head.append(first)
      }
      // Not before: a page takes what a link names for loaded, and would find its parts one after the other.
      addEventListener('firstpage', () => {
        for (const name of ${JSON.stringify([...icons, ...new Set(pages)])}) {
          const link = Object.assign(document.createElement('link'), { rel: 'prefetch', crossOrigin: '', href: '/' + name })
          link.onload = () => link.remove() // for the same reason
          document.head.append(link)
        }
      })
    </script>
  </body>`
        return sheets.reduce((page, sheet) => page.replace(sheet, ''), html).replace('  </body>', body)
      },
    },
  }
}
