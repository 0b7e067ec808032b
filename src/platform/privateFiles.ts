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

export async function fileHandle(path: string, create = false): Promise<FileSystemFileHandle> {
  const parts = path.split('/')
  const name = parts.pop() ?? ''
  return (await directoryHandle(parts, create)).getFileHandle(name, { create })
}

/** Closing the writable puts the new content in place; `abort` leaves everything as it was. */
export async function openForWriting(path: string) {
  const isNew = await fileHandle(path).then(
    () => false,
    () => true,
  )
  const handle = await fileHandle(path, true)
  const writable = await handle.createWritable()
  return {
    writable,
    async abort() {
      await writable.abort()
      if (isNew) await (await directoryHandle(path.split('/').slice(0, -1))).removeEntry(handle.name)
    },
  }
}

/** Reads and writes in place; only workers can open it, one at a time. */
export interface AccessHandle {
  getSize(): number
  write(data: BufferSource, options: { at: number }): number
  flush(): void
  close(): void
}

export const accessHandle = (file: FileSystemFileHandle): Promise<AccessHandle> =>
  (file as unknown as { createSyncAccessHandle(): Promise<AccessHandle> }).createSyncAccessHandle()
