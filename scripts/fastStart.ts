import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** The way back and the controls of players and lessons: on a slow network these buttons would stay blank for a second. */
const icons = readdirSync(join(import.meta.dirname, '../public/assets/images/icons'))
  .filter((name) => /^ic_(back|glossary|study)_/.test(name))
  .map((name) => `assets/images/icons/${name}`)

/** Lets the browser paint `index.html` as soon as it arrives, before the style sheets, and fetch these icons after the first page. */
export function fastStart(): Plugin {
  return {
    name: 'fast-start',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html) {
        const sheets = html.match(/ *<link rel="stylesheet"[^>]*>\n/g) ?? []
        const body = `${sheets.join('')}    <script>
      // In the head they stand before the sheets of the pages, which change what these say.
      for (const sheet of document.querySelectorAll('body > link')) {
        const first = sheet.cloneNode()
        first.onload = () => sheet.remove()
        document.head.append(first)
      }
      addEventListener('firstpage', () => {
        // Kept, since browsers forget pictures that nobody shows: pages that need them open faster then.
        window.icons = ${JSON.stringify(icons)}.map((name) => Object.assign(new Image(), { src: '/' + name }))
        // A browser asks for a font once: those first seen in a tunnel would leave their icons blank until the next start.
        for (const font of document.fonts) font.load().catch(() => {})
      })
    </script>
  </body>`
        return sheets.reduce((page, sheet) => page.replace(sheet, ''), html).replace('  </body>', body)
      },
    },
  }
}
