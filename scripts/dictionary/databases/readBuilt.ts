import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { unzipSync } from 'fflate'
import type { DatabaseFile } from '../files.ts'
import { downloadFolder, starterFolder } from '../folders.ts'

/** The bytes of a finished database, out of its archive if it lies in one. */
export function readBuilt({ file, archives: [first] }: DatabaseFile): Uint8Array {
  if (!first) return new Uint8Array(readFileSync(join(starterFolder, file)))
  const database = unzipSync(new Uint8Array(readFileSync(join(downloadFolder, first.archive))))[file]
  if (!database) throw new Error(`${first.archive} holds no ${file}`)
  return database
}
