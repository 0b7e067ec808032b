/*
 * Keeps each file on the disk under its id, and under that id with `.new` while it is being
 * written.
 */
import { mkdirSync } from 'node:fs'
import { open, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import type { Content, FileStore } from './FileStore'

/** Files in a folder of this machine. */
export class DiskStore implements FileStore {
  constructor(private readonly folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  async write(id: string, content: Content) {
    const file = join(this.folder, id)
    try {
      await writeFile(`${file}.new`, content.stream())
      // Only now does the id lead to a file, so no reader meets half of one.
      await rename(`${file}.new`, file)
    } catch (error) {
      await this.remove([id])
      throw error
    }
  }

  async read(id: string, first: number, last: number) {
    // Opening it first makes a missing file fail here, not later in the stream.
    const file = await open(join(this.folder, id))
    return Readable.toWeb(file.createReadStream({ start: first, end: last })) as ReadableStream<Uint8Array>
  }

  async remove(ids: readonly string[]) {
    // `force` passes over names that don't exist, such as `.new` after a finished write.
    for (const name of ids.flatMap((id) => [id, `${id}.new`])) await rm(join(this.folder, name), { force: true })
  }
}
