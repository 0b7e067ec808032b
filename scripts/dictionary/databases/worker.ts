/*
 * Builds one database per message: it picks the entries, makes the bytes, checks them and only
 * then writes a pack or zip archives, so a database that fails the check leaves no file behind.
 * The answer goes back to DatabaseBuilder, which then sends the next job.
 */
import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { zipSync } from 'fflate'
import { pack } from '#/data/databases/dictionary/pack'
import { type DatabaseFile, isEncrypted, type ManifestEntry } from '../files.ts'
import { password } from '../password.ts'
import type { Entry } from '../words/entries.ts'
import { starterEntries } from '../words/starterEntries.ts'
import { type Contents, checkDatabase } from './checkDatabase.ts'
import { makeDatabase } from './database.ts'
import { contentsOf } from './tables.ts'

export interface Job {
  file: DatabaseFile
  entriesFile: string
  /** Where the result goes. */
  folder: string
}

export interface Result {
  file: DatabaseFile
  contents: Contents
  manifest: ManifestEntry[]
}

/**
 * Parsed at the first job and kept, so all jobs of a process must name the same entries.
 */
let entries: Entry[] | undefined

async function build({ file, entriesFile, folder }: Job): Promise<Result> {
  entries ??= JSON.parse(readFileSync(entriesFile, 'utf8')) as Entry[]
  const words = file.isStarter ? starterEntries(entries) : entries
  const database = makeDatabase(file, contentsOf(file, words))
  const contents = checkDatabase(file, database)
  if (file.isStarter) {
    writeFileSync(join(folder, `${file.file}.pack`), await pack(database, password))
    return { file, contents, manifest: [] }
  }

  // Encrypted bytes can't be pressed.
  const zip = zipSync({ [file.file]: [database, { level: isEncrypted(file) ? 0 : 6, mtime: '2027-01-01' }] })
  const sha256 = createHash('sha256').update(zip).digest('hex')
  const { kind, language } = file
  // Each archive is the same zip under another name, so their sizes and hashes agree.
  const manifest = file.archives.map(({ edition, archive }) => {
    writeFileSync(join(folder, archive), zip)
    return { kind, language, edition, archive, version: file.version, bytes: zip.length, sha256 }
  })
  return { file, contents, manifest }
}

// When build throws, the unhandled rejection ends the process, and DatabaseBuilder takes that exit
// as the job's failure.
process.on('message', async (job: Job) => process.send?.(await build(job)))
