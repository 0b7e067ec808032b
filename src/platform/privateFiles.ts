import { isBusy } from './FileError'

/** Folders that were found: the browser takes a moment for each step of the way, and a learner may be waiting. */
const found = new Map<string, FileSystemDirectoryHandle>()
const mostFound = 100

/** The app's folder in the browser's private file system; the databases lie in one beside it. */
export async function directoryHandle(path: readonly string[], create = false): Promise<FileSystemDirectoryHandle> {
  const address = path.join('/')
  const known = found.get(address)
  // It stands for whatever lies there, but one that was removed can't be made through it.
  if (known && !create) return known
  let directory = await navigator.storage.getDirectory()
  for (const name of ['files', ...path]) directory = await directory.getDirectoryHandle(name, { create })
  if (found.size === mostFound) found.clear()
  found.set(address, directory)
  return directory
}

/** What lies in the way of a path, and its own name. */
function splitPath(path: string): [folder: string[], name: string] {
  const folder = path.split('/')
  return [folder, folder.pop() ?? '']
}

export async function fileHandle(path: string, create = false): Promise<FileSystemFileHandle> {
  const [folder, name] = splitPath(path)
  return (await directoryHandle(folder, create)).getFileHandle(name, { create })
}

/** Removes a file, or a folder with all that it holds. */
export async function removeEntry(path: string) {
  const [folder, name] = splitPath(path)
  await (await directoryHandle(folder)).removeEntry(name, { recursive: true })
}

/** Where a file lies until it is whole, when it can't be written in one step. */
export const unfinished = (path: string) => `${path}.new`

/** All or nothing: a failure leaves everything as it was. */
export async function writeFile(path: string, data: ReadableStream<Uint8Array<ArrayBuffer>>) {
  const isNew = await fileHandle(path).then(
    () => false,
    () => true,
  )
  const writable = await (await fileHandle(path, true)).createWritable()
  try {
    await data.pipeTo(writable, { preventAbort: true })
  } catch (error) {
    await writable.abort()
    if (isNew) await removeReleased(path)
    throw error
  }
}

/** Browsers let go of a file a moment after they have said so. */
async function removeReleased(path: string) {
  for (const pauseMs of [10, 100, 1000])
    try {
      return await removeEntry(path)
    } catch {
      await new Promise((done) => setTimeout(done, pauseMs))
    }
  await removeEntry(path)
}

interface MovableFileHandle extends FileSystemFileHandle {
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>
}

export async function moveFile(from: string, to: string) {
  const source = (await fileHandle(from)) as MovableFileHandle
  const [folder, name] = splitPath(to)
  try {
    await source.move(await directoryHandle(folder, true), name)
  } catch (error) {
    if ((error as DOMException).name !== 'NotAllowedError') throw error
    // Chromium of 2023 moves nothing.
    await writeFile(to, (await source.getFile()).stream())
    await removeEntry(from)
  }
}

/** Reads and writes in place; only workers can open it, one at a time. */
export interface AccessHandle {
  getSize(): number
  truncate(size: number): void
  write(data: BufferSource, options: { at: number }): number
  flush(): void
  close(): void
}

export const accessHandle = (file: FileSystemFileHandle): Promise<AccessHandle> =>
  patiently(() => (file as unknown as { createSyncAccessHandle(): Promise<AccessHandle> }).createSyncAccessHandle())

const patienceMs = 4000

/** A page that is just closing holds its files for a moment. */
export async function patiently<Value>(open: () => Promise<Value>): Promise<Value> {
  for (const end = performance.now() + patienceMs; ; await new Promise((done) => setTimeout(done, 50))) {
    try {
      return await open()
    } catch (error) {
      if (!isBusy(error) || performance.now() > end) throw error
    }
  }
}
