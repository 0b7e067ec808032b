import { sha256OfFile } from '#/base/digests'
import { aborted } from '#/base/timing/aborted'
import { FileError } from './FileError'
import type { FileWorker } from './Files.worker'
import { directoryHandle, fileHandle, moveFile, removeEntry, unfinished, writeFile } from './privateFiles'
import { endWorker, onPutAside } from './putAside'
import { type Remote, remote } from './remote'

export type ByteStream = ReadableStream<Uint8Array<ArrayBuffer>>

/**
 * The app's own files. A path is a text like `documents/voiceCache/a.mp3`; folders come and go with their files. What
 * can't be done fails with a FileError.
 */
export abstract class Files {
  /** Nothing when there is no such file. */
  abstract info(path: string): Promise<{ readonly size: number; readonly modified: number } | undefined>
  /** Every file below the folder, with its whole path. */
  abstract list(folder: string): Promise<{ readonly path: string; readonly size: number }[]>
  abstract read(path: string): Promise<Blob>
  /** All or nothing: until the last byte has come the old file stays. */
  abstract write(path: string, data: Blob | string | ByteStream): Promise<void>
  /** Keeps what arrived, also when the stream breaks off or the app ends: so a download can go on where it stopped. */
  abstract append(path: string, data: ByteStream): Promise<void>
  /** Replaces a file that is there already. */
  abstract move(from: string, to: string): Promise<void>
  /** Removes a file, or a folder with all that it holds. What isn't there is no failure. */
  abstract remove(path: string): Promise<void>
  /** Unpacks an archive and answers with the new paths. No file is replaced before all of them are unpacked. */
  abstract unzip(archive: string, folder: string): Promise<string[]>
  /** The digest of any file at hand, in 64 hexadecimal digits. That of a film takes a while, but the page stays quick. */
  abstract sha256(file: File, signal?: AbortSignal): Promise<string>
}

async function explained<Value>(path: string, work: () => Promise<Value>): Promise<Value> {
  try {
    return await work()
  } catch (error) {
    throw FileError.from(error, path)
  }
}

const isMissing = (error: unknown) => error instanceof FileError && error.code === 'missing'

/** The files lie in the browser's private file system, which no other program sees. */
export class BrowserFiles extends Files {
  async info(path: string) {
    try {
      const file = await this.#file(path)
      return { size: file.size, modified: file.lastModified }
    } catch (error) {
      if (isMissing(error)) return undefined
      throw error
    }
  }

  async list(folder: string) {
    const files: { path: string; size: number }[] = []
    const visit = async (directory: FileSystemDirectoryHandle, path: string) => {
      for await (const entry of directory.values())
        if (entry instanceof FileSystemDirectoryHandle) await visit(entry, `${path}/${entry.name}`)
        else if (entry instanceof FileSystemFileHandle)
          files.push({ path: `${path}/${entry.name}`, size: (await entry.getFile()).size })
    }
    try {
      await explained(folder, async () => visit(await directoryHandle(folder.split('/')), folder))
    } catch (error) {
      if (!isMissing(error)) throw error
    }
    return files
  }

  read(path: string): Promise<Blob> {
    return this.#file(path)
  }

  write(path: string, data: Blob | string | ByteStream) {
    return explained(path, async () => {
      const bytes = data instanceof ReadableStream ? data : new Blob([data]).stream()
      if ('createWritable' in FileSystemFileHandle.prototype) return writeFile(path, bytes)
      // Safari before 26 writes in workers only.
      try {
        await this.#send(unfinished(path), bytes, true)
        await moveFile(unfinished(path), path)
      } catch (error) {
        await this.remove(unfinished(path))
        throw error
      }
    })
  }

  append(path: string, data: ByteStream) {
    return this.#send(path, data, false)
  }

  move(from: string, to: string) {
    return explained(from, () => moveFile(from, to))
  }

  async remove(path: string) {
    try {
      await explained(path, () => removeEntry(path))
    } catch (error) {
      if (!isMissing(error)) throw error
    }
  }

  unzip(archive: string, folder: string) {
    return this.#work(archive, (worker) => worker.unzip(archive, folder))
  }

  sha256(file: File, signal?: AbortSignal) {
    return this.#work(file.name, async (worker) => {
      const digest = worker.sha256(file)
      if (signal) await Promise.race([digest, aborted(signal)])
      signal?.throwIfAborted()
      return digest
    })
  }

  /** Piece by piece, since Safari hands no stream to a worker. */
  #send(path: string, data: ByteStream, isEmptied: boolean) {
    return this.#work(path, async (worker) => {
      await worker.open(path, isEmptied)
      try {
        for await (const piece of data) await worker.add(piece)
      } finally {
        await worker.close()
      }
    })
  }

  #file(path: string) {
    return explained(path, async () => (await fileHandle(path)).getFile())
  }

  #work<Value>(path: string, work: (worker: Remote<FileWorker>) => Promise<Value>) {
    return explained(path, async () => {
      const worker = new Worker(new URL('./Files.worker.ts', import.meta.url), { type: 'module' })
      const end = () => endWorker(worker, `${path}: the page was left`)
      const stopListening = onPutAside(end)
      try {
        return await work(remote<FileWorker>(worker))
      } finally {
        stopListening()
        end()
      }
    })
  }
}

/** Files in memory. */
export class FakeFiles extends Files {
  readonly files = new Map<string, { readonly data: Blob; readonly modified: number }>()

  constructor(private readonly clock: { now(): number } = Date) {
    super()
  }

  async info(path: string) {
    const file = this.files.get(path)
    return file && { size: file.data.size, modified: file.modified }
  }

  async list(folder: string) {
    return [...this.files]
      .filter(([path]) => path.startsWith(`${folder}/`))
      .map(([path, file]) => ({ path, size: file.data.size }))
  }

  async read(path: string) {
    const file = this.files.get(path)
    if (!file) throw new FileError('missing', path)
    return file.data
  }

  async write(path: string, data: Blob | string | ByteStream) {
    const pieces: Uint8Array<ArrayBuffer>[] = []
    for await (const piece of new Response(data).body ?? []) pieces.push(piece)
    this.#put(path, new Blob(pieces))
  }

  async append(path: string, data: ByteStream) {
    for await (const piece of data) this.#put(path, new Blob([this.files.get(path)?.data ?? '', piece]))
  }

  async move(from: string, to: string) {
    const data = await this.read(from)
    this.files.delete(from)
    this.#put(to, data)
  }

  async remove(path: string) {
    for (const name of [...this.files.keys()]) if (name === path || name.startsWith(`${path}/`)) this.files.delete(name)
  }

  async unzip(archive: string, folder: string) {
    const { unzip } = await import('./unzip')
    const files = [...unzip(new Uint8Array(await (await this.read(archive)).arrayBuffer()))]
    return files.map(({ name, data }) => {
      this.#put(`${folder}/${name}`, new Blob([data]))
      return `${folder}/${name}`
    })
  }

  async sha256(file: File, signal?: AbortSignal) {
    signal?.throwIfAborted()
    return sha256OfFile(file)
  }

  #put(path: string, data: Blob) {
    this.files.set(path, { data, modified: this.clock.now() })
  }
}
