import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** Vite's own module for `import()`, which every script calls with the files that the imported one needs. */
const helper = /vite\/preload-helper\.js$/

/** Has the built app import scripts as `importSteadily.js` does. */
export function steadyImports(): Plugin {
  return {
    name: 'steady-imports',
    apply: 'build',
    enforce: 'pre',
    load: {
      filter: { id: helper },
      handler: () => readFileSync(join(import.meta.dirname, 'importSteadily.js'), 'utf8'),
    },
  }
}
