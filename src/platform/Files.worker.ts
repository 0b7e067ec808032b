import { sha256OfFile } from '#/base/digests'
import { type AccessHandle, accessHandle, fileHandle, moveFile, removeEntry, unfinished } from './privateFiles'
import { type Port, serve } from './remote'
import { unzip } from './unzip'

/** What the app's files need a thread of their own for. */
export class FileWorker {
  #file: AccessHandle | undefined

  /** Only a worker can write a file in place, which keeps each piece at once, even when the app ends. */
  async open(path: string, isEmptied: boolean) {
    this.#file = await accessHandle(await fileHandle(path, true))
    if (isEmptied) this.#file.truncate(0)
  }

  /** Adds to the open file. */
  add(piece: Uint8Array<ArrayBuffer>) {
    // A full phone doesn't fail here: it writes less, or tells a length that makes no sense.
    if (this.#file?.write(piece, { at: this.#file.getSize() }) !== piece.length)
      throw new DOMException('No room for a piece of the file', 'QuotaExceededError')
  }

  close() {
    this.#file?.flush()
    this.#file?.close()
  }

  sha256(file: Blob) {
    return sha256OfFile(file)
  }

  async unzip(archive: string, folder: string) {
    const bytes = await (await (await fileHandle(archive)).getFile()).arrayBuffer()
    const paths: string[] = []
    try {
      for (const { name, data } of unzip(new Uint8Array(bytes))) {
        const path = `${folder}/${name}`
        paths.push(path)
        await this.open(unfinished(path), true)
        try {
          this.add(data)
        } finally {
          this.close()
        }
      }
    } catch (error) {
      for (const path of paths) await removeEntry(unfinished(path)).catch(() => {}) // the last one may not be there
      throw error
    }
    for (const path of paths) await moveFile(unfinished(path), path)
    return paths
  }
}

serve(self as unknown as Port, new FileWorker())
