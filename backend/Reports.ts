import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { ApiDatabase } from './ApiDatabase'
import { Chore } from './Chore'
import { Journal } from './Journal'
import { replaceFile } from './replaceFile'

/**
 * What comes in about the app: what learners found wrong, crashes, and what learners do. Each server has it in files of its own,
 * and nothing in them of accounts that were deleted, on whichever server.
 */
export class Reports {
  readonly #reports: Journal
  readonly #events: Journal
  /** The deleted accounts of which nothing is left here. */
  readonly #forgotten: string
  readonly #tidying = new Chore(() => this.#tidy(), 10 * 60 * 1000, 'Reports of deleted accounts stay for a while')

  constructor(
    private readonly db: ApiDatabase,
    folder: string,
  ) {
    this.#reports = new Journal(join(folder, 'reports.jsonl'))
    this.#events = new Journal(join(folder, 'events.jsonl'))
    this.#forgotten = join(folder, 'forgotten.json')
  }

  add(report: object) {
    this.#reports.add({ time: new Date().toISOString(), ...report })
  }

  /** Something that a learner did, for analysis. */
  addEvent(event: object) {
    this.#events.add({ time: new Date().toISOString(), ...event })
  }

  /** Deletes what was said of accounts that are gone. What fails now is tried again. */
  tidy(): Promise<void> {
    return this.#tidying.run()
  }

  close(): Promise<void> {
    return this.#tidying.close()
  }

  async #tidy() {
    const { sql } = this.db
    await sql`delete from deleted_accounts where deleted_at < now() - interval '30 days'`
    const deleted = (await sql<{ id: string }[]>`select id from deleted_accounts`).map(({ id }) => id)
    const known: string[] = existsSync(this.#forgotten) ? JSON.parse(readFileSync(this.#forgotten, 'utf8')) : []
    const news = deleted.filter((id) => !known.includes(id))
    if (news.length === 0) return
    for (const journal of [this.#reports, this.#events]) await journal.forget(news)
    replaceFile(this.#forgotten, JSON.stringify(deleted))
  }
}
