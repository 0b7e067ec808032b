import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { unzipSync } from 'fflate'
import { unpack } from '#/data/databases/dictionary/pack'
import type { DatabaseFile } from '../files.ts'
import { downloadFolder, starterFolder } from '../folders.ts'
import { password } from '../password.ts'

/** The bytes of a finished database, out of its archive if it lies in one. */
export async function readBuilt({ file, archives: [first] }: DatabaseFile): Promise<Uint8Array> {
  if (!first) return unpack(new Uint8Array(readFileSync(join(starterFolder, `${file}.pack`))), password)
  const database = unzipSync(new Uint8Array(readFileSync(join(downloadFolder, first.archive))))[file]
  if (!database) throw new Error(`${first.archive} holds no ${file}`)
  return database
}
