import type { SAHPoolUtil, Sqlite3Static } from '@evolu/sqlite-wasm'
import { type AccessHandle, patiently } from '#/platform/privateFiles'

interface OpenableFile extends FileSystemFileHandle {
  createSyncAccessHandle(): Promise<AccessHandle>
}

/**
 * Opens the files in which the engine keeps the databases. By itself it gives up at the first one that a closing page still
 * holds, keeps others open for ever, and deletes the whole folder with all that the learner has. Safari lets it, since it
 * deletes open files, too. So until the engine is through, each file waits for its turn, and no folder can be deleted.
 */
export async function openPool(sqlite: Sqlite3Static, directory: string): Promise<SAHPoolUtil> {
  const files = FileSystemFileHandle.prototype as OpenableFile
  const folders = FileSystemDirectoryHandle.prototype
  const { createSyncAccessHandle } = files
  const { removeEntry } = folders
  files.createSyncAccessHandle = function () {
    return patiently(() => createSyncAccessHandle.call(this))
  }
  folders.removeEntry = async function (name, options) {
    if (!options?.recursive) await removeEntry.call(this, name)
  }
  try {
    return await sqlite.installOpfsSAHPoolVfs({ directory, initialCapacity: 12 })
  } finally {
    files.createSyncAccessHandle = createSyncAccessHandle
    folders.removeEntry = removeEntry
  }
}
