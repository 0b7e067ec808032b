import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { ApiDatabase } from './ApiDatabase'
import { DiskStore } from './files/DiskStore'
import type { FileStore } from './files/FileStore'
import { Files } from './files/Files'

/** The tables of the API server for one test, which begins without a row. */
export async function openTestDatabase(): Promise<ApiDatabase> {
  const db = await ApiDatabase.ofTest(process.env.TAVRINO_DATABASE_URL ?? '', randomUUID())
  onTestFinished(async () => {
    await db.remove()
    await db.close()
  })
  return db
}

function openDisk() {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-files-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  return new DiskStore(folder)
}

/** The same with files, which lie in a folder of this test unless it has another place for them. */
export async function openTestFiles(store: FileStore = openDisk()) {
  const db = await openTestDatabase()
  const files = new Files(db, store)
  onTestFinished(() => files.close())
  return { db, store, files }
}
