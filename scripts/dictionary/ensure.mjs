// Builds the dictionary files when they are missing or older than their sources. It may use nothing but Node's own
// modules, since it runs before any package is installed.
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { install } from '../install.mjs'

const folder = import.meta.dirname
const root = join(folder, '../..')
/** The tables as the app declares them. */
const shared = ['dictionary/pack.ts', 'dictionary/tables.ts', 'engine/Table.ts'].map((file) =>
  join(root, 'src/data/databases', file),
)
const outputs = ['public/assets/db', 'generated/dictionary', 'generated/word-books']
/** Says from which sources the last whole build came, and how large each of its files is. */
const mark = join(root, 'generated/dictionary-built.json')

function sourceFiles(from = folder) {
  return readdirSync(from, { withFileTypes: true })
    .filter((entry) => entry.name !== 'node_modules' && !entry.name.endsWith('.md'))
    .sort((a, b) => (a.name < b.name ? -1 : 1))
    .flatMap((entry) => (entry.isDirectory() ? sourceFiles(join(from, entry.name)) : [join(from, entry.name)]))
}

/** The password is a source too: the files are encrypted with it. */
function passwordLines() {
  const setting = 'TAVRINO_DICTIONARY_PASSWORD'
  const files = ['settings.ts', '.env'].map((file) => join(root, file)).filter(existsSync)
  const lines = files.flatMap((file) => readFileSync(file, 'utf8').split('\n'))
  return [process.env[setting], ...lines.filter((line) => line.includes(setting))].join('\n')
}

function hashOfSources() {
  const hash = createHash('sha1').update(passwordLines())
  for (const file of [...sourceFiles(), ...shared]) hash.update(relative(root, file)).update(readFileSync(file))
  return hash.digest('hex')
}

const outputSizes = () =>
  Object.fromEntries(
    outputs
      .filter((output) => existsSync(join(root, output)))
      .flatMap((output) => readdirSync(join(root, output)).map((name) => `${output}/${name}`))
      .map((file) => [file, statSync(join(root, file)).size]),
  )

const stateOf = (hash) => JSON.stringify({ hash, files: outputSizes() })

export function ensureDictionary() {
  install(folder) // the types of its sources are checked also where somebody else has built the files
  const hash = hashOfSources()
  if (existsSync(mark) && readFileSync(mark, 'utf8') === stateOf(hash)) return
  console.log('Building the dictionary files ...')
  rmSync(mark, { force: true })
  // More room for short-lived objects saves half a second of collecting them.
  execFileSync(process.execPath, ['--max-semi-space-size=64', '--import', 'tsx', 'build.ts'], {
    cwd: folder,
    stdio: 'inherit',
  })
  mkdirSync(join(root, 'generated'), { recursive: true })
  writeFileSync(mark, stateOf(hash))
}
