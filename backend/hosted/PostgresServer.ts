import postgres, { type Sql, type TransactionSql } from 'postgres'
import { bringUpToDate, type Database, type Session } from './database'

const longestMs = 10_000

/** Texts go as they are: Postgres turns them into each column's type itself. */
const json = {
  ...{ to: 114, from: [114, 3802], parse: JSON.parse },
  serialize: (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value)),
}

const sessionOf = (sql: Sql | TransactionSql): Session => ({
  query: async <Row>(text: string, parameters: unknown[] = []) => ({
    rows: [...(await sql.unsafe(text, parameters as string[]))] as Row[],
  }),
  exec: (text) => sql.unsafe(text).simple(),
})

/** A Postgres server in place of the embedded database, for the learners' data. */
export class PostgresServer implements Database {
  static readonly atOnce = 8
  readonly #pool: Sql
  readonly query: Session['query']
  readonly exec: Session['exec']

  private constructor(url: string) {
    this.#pool = postgres(url, {
      max: PostgresServer.atOnce + 2, // sessions don't wait for what learners ask
      connection: { TimeZone: 'UTC', statement_timeout: longestMs },
      types: { json },
      backoff: 1, // second, until the server is back
      fetch_types: false,
      onnotice: () => {}, // that something was there already, or goes along
    }) as unknown as Sql
    const { query, exec } = sessionOf(this.#pool)
    this.query = query
    this.exec = exec
  }

  /** Up to date. */
  static async open(url: string): Promise<PostgresServer> {
    const db = new PostgresServer(url)
    await bringUpToDate(db, `The database at ${new URL(url).host}`)
    return db
  }

  async transaction<Result>(work: (tx: Session) => Promise<Result>): Promise<Result> {
    const result = await this.#pool.begin(async (sql) => ({ value: await work(sessionOf(sql)) }))
    return result.value
  }

  listen(channel: string, hear: (text: string) => void) {
    return this.#pool.listen(channel, hear)
  }

  close(): Promise<void> {
    return this.#pool.end({ timeout: 5 })
  }
}
