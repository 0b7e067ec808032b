/*
 * Checks the finished dictionary files as they lie in their folders: it unpacks each database,
 * asks it known questions, compares the words within each group, then holds the listed archives
 * against the manifest. The first failure throws and ends the run.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { type Contents, checkDatabase, checkSameWords } from './databases/checkDatabase.ts'
import { readBuilt } from './databases/readBuilt.ts'
import { downloads, type ManifestEntry, starterFiles } from './files.ts'
import { downloadFolder } from './folders.ts'

for (const files of [starterFiles, downloads]) {
  const contents: Contents[] = []
  for (const file of files) {
    const found = checkDatabase(file, await readBuilt(file))
    console.log(`${file.isStarter ? 'starter' : 'full'} ${file.file}: ${found.words} words`)
    contents.push(found)
  }
  checkSameWords(contents)
}

const manifest: ManifestEntry[] = JSON.parse(readFileSync(join(downloadFolder, 'manifest.json'), 'utf8'))
// Covers the second archive of a file too, since readBuilt opens only the first.
for (const { archive, bytes, sha256 } of manifest) {
  const zip = readFileSync(join(downloadFolder, archive))
  if (zip.length !== bytes || createHash('sha256').update(zip).digest('hex') !== sha256)
    throw new Error(`${archive} isn't what the manifest says`)
}
console.log(`${manifest.length} archives as in the manifest`)
