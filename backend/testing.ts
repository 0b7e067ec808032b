import { randomUUID } from 'node:crypto'
import { onTestFinished } from 'vitest'
import { ApiDatabase } from './ApiDatabase'

/** The tables of the API server for one test, which begins without a row. */
export async function openTestDatabase(): Promise<ApiDatabase> {
  const db = await ApiDatabase.ofTest(process.env.TAVRINO_DATABASE_URL ?? '', randomUUID())
  onTestFinished(async () => {
    await db.remove()
    await db.close()
  })
  return db
}
