import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { root, settings } from './settings'

export const builtFolder = join(root, 'dist')
const mark = join(builtFolder, '.sources')

const config = 'vite.config.ts'
const sources = [
  'index.html',
  'package.json',
  'package-lock.json',
  'public',
  'scripts/importSteadily.js',
  ...(readFileSync(join(root, config), 'utf8').match(/scripts\/\w+\.ts/g) ?? []), // the plugins
  'settings.ts',
  'src',
  config,
]

function filesIn(path: string): string[] {
  if (statSync(join(root, path)).isFile()) return [path]
  return readdirSync(join(root, path), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
    .map((entry) => relative(root, join(entry.parentPath, entry.name)))
}

/** Changes when a source or a setting does. It looks at dates and sizes only, which takes a few milliseconds. */
function stateOfSources(): string {
  const hash = createHash('sha256').update(JSON.stringify(settings))
  for (const file of sources.flatMap(filesIn).sort()) {
    const info = statSync(join(root, file), { throwIfNoEntry: false }) // an editor may be saving it
    hash.update(`${file} ${info?.size} ${info?.mtimeMs}\n`)
  }
  return hash.digest('hex')
}

/** Builds the app unless `dist/` holds what the sources say now. */
export async function ensureApp() {
  const state = stateOfSources()
  if (existsSync(mark) && readFileSync(mark, 'utf8') === state) return

  console.log('Building the app ...')
  process.env.NODE_ENV = 'production' // some machines set another one for everything, with which React is twice as large
  const { build } = await import('vite')
  // Built beside and then swapped: somebody may be served from the old one, or build at the same time.
  const outDir = `node_modules/.cache/dist-${process.pid}`
  const fresh = join(root, outDir)
  const old = `${fresh}-old`
  try {
    await build({ root, logLevel: 'warn', build: { outDir, emptyOutDir: true } })
    writeFileSync(join(fresh, '.sources'), state)
    if (existsSync(builtFolder)) renameSync(builtFolder, old)
    renameSync(fresh, builtFolder)
  } finally {
    rmSync(fresh, { recursive: true, force: true })
    rmSync(old, { recursive: true, force: true })
  }
}
