import { sha256OfFile } from '#/base/digests'
import { accessHandle, fileHandle, openForWriting } from './privateFiles'
import { type Port, serve } from './remote'
import { unzip } from './unzip'

/** What the app's files need a thread of their own for. */
export class FileWorker {
  /** Only a worker can write a file in place, which keeps each piece at once, even when the app ends. */
  async append(path: string, data: ReadableStream<Uint8Array<ArrayBuffer>>) {
    const file = await accessHandle(await fileHandle(path, true))
    try {
      // A full phone doesn't fail here: it writes less, or tells a length that makes no sense.
      for await (const piece of data)
        if (file.write(piece, { at: file.getSize() }) !== piece.length)
          throw new DOMException('No room for a piece of the file', 'QuotaExceededError')
      file.flush()
    } finally {
      file.close()
    }
  }

  sha256(file: Blob) {
    return sha256OfFile(file)
  }

  async unzip(archive: string, folder: string) {
    const bytes = await (await (await fileHandle(archive)).getFile()).arrayBuffer()
    const paths: string[] = []
    const files: Awaited<ReturnType<typeof openForWriting>>[] = []
    try {
      for (const { name, data } of unzip(new Uint8Array(bytes))) {
        const path = `${folder}/${name}`
        const file = await openForWriting(path)
        files.push(file)
        paths.push(path)
        await file.writable.write(data)
      }
    } catch (error) {
      for (const file of files) await file.abort()
      throw error
    }
    for (const file of files) await file.writable.close()
    return paths
  }
}

serve(self as unknown as Port, new FileWorker())
