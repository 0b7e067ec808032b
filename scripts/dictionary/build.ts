/*
 * Makes the dictionary databases, the word books and the vocabulary in an unfinished folder, and
 * moves them to their places only when all are made and the databases are checked. A run that
 * fails before that leaves the earlier files as they were.
 */
import { mkdirSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { writeCatalogue } from './catalogue/writeCatalogue.ts'
import { checkSameWords } from './databases/checkDatabase.ts'
import { DatabaseBuilder } from './databases/DatabaseBuilder.ts'
import { vocabularyOf } from './databases/vocabularyOf.ts'
import { downloads, starterFiles, vocabularyFile } from './files.ts'
import { catalogueFolder, downloadFolder, starterFolder } from './folders.ts'

const seconds = () => `${(performance.now() / 1000).toFixed(1)} s`.padStart(7)
const report = (text: string) => console.log(`${seconds()}  ${text}`)

/**
 * Beside the download folder, as a rename can't cross file systems. Without the replacement, a
 * final slash would put it inside that folder.
 */
const unfinished = `${downloadFolder.replace(/\/$/, '')}-unfinished`

/** Puts finished files where they belong, each in one step, and removes what no longer belongs there. */
function place(names: string[], folder: string) {
  mkdirSync(folder, { recursive: true })
  for (const name of names) renameSync(join(unfinished, name), join(folder, name))
  // The names must be the complete list for the folder, since everything else in it is deleted.
  for (const name of readdirSync(folder)) if (!names.includes(name)) rmSync(join(folder, name), { recursive: true })
}

rmSync(unfinished, { recursive: true, force: true })
mkdirSync(unfinished, { recursive: true })
const builder = new DatabaseBuilder(unfinished)
const { makeEntries } = await import('./words/entries.ts') // reads 60 MB of data, while the workers start
report('dictionary data read')
const entries = makeEntries()
report(`${entries.length} entries made`)

/**
 * Not awaited yet: the databases are built while the word books and the vocabulary are written.
 */
const building = builder.build([...downloads, ...starterFiles], entries, ({ file, contents }) =>
  report(`${file.isStarter ? 'starter' : 'full'} ${file.file}: ${contents.words} words`),
)
const catalogue = writeCatalogue(unfinished) // meanwhile
report('word books written')
writeFileSync(join(unfinished, vocabularyFile), JSON.stringify(vocabularyOf(entries)))
const results = await building
// Starter and full files are each compared among themselves only, not with one another.
for (const isStarter of [true, false])
  checkSameWords(results.filter(({ file }) => file.isStarter === isStarter).map(({ contents }) => contents))

const manifest = results.flatMap((result) => result.manifest)
writeFileSync(join(unfinished, 'manifest.json'), `${JSON.stringify(manifest, null, 2)}\n`)
place(
  starterFiles.map(({ file }) => `${file}.pack`),
  starterFolder,
)
// The manifest and the vocabulary have to be in this list too, or place() would leave them behind
// and remove their earlier copies.
place([...manifest.map(({ archive }) => archive), 'manifest.json', vocabularyFile], downloadFolder)
place(catalogue, catalogueFolder)
rmSync(unfinished, { recursive: true })
report('dictionary files and word books in place')
