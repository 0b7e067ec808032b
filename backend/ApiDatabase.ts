import { AsyncLocalStorage } from 'node:async_hooks'
import { readdirSync, readFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import postgres, { type ISql, type Sql } from 'postgres'
import { inTurn } from '#/base/timing/inTurn'
import { digest } from './digest'
import { migrations } from './settings'
import { Turns } from './Turns'

interface Transaction {
  readonly sql: ISql
  isOpen: boolean
}

/** Whether something wasn't written because another row has the same name, or whatever may be there once only. */
export const isTaken = (error: unknown) => error instanceof postgres.PostgresError && error.code === '23505'

/** Postgres refuses a text with a zero in it and, in JSON, half an emoji. Phones and files have both. */
const clean = (value: unknown) => (typeof value === 'string' ? value.replaceAll('\0', '').toWellFormed() : value)

/** What the API server keeps: the schema "api" of the Postgres in which the learners' data lie, too. */
export class ApiDatabase {
  readonly #pool: Sql
  /** The pool, for whoever's turn it is. */
  readonly #fairPool: ISql
  readonly #turns: Turns
  readonly #transaction = new AsyncLocalStorage<Transaction>()
  readonly #inTurn = inTurn()
  /** Whether it is the embedded one of this very server, which no other one reaches. */
  readonly isOwn: boolean

  /** @param address of the Postgres; that of the embedded one is known once its thread runs. */
  constructor(
    address: string | Promise<string>,
    private readonly schema = 'api',
    connectSeconds = 30,
  ) {
    const options = {
      connect_timeout: connectSeconds,
      backoff: 1, // second, until a server that was away is back
      connection: { search_path: schema },
      // A column `avatar_url` is read and given as `avatarUrl`. JSON stays as it is.
      transform: { ...postgres.camel, json: false },
      types: {
        count: { to: 20, from: [20], parse: Number, serialize: String }, // a "bigint" is a text otherwise
        text: { to: 25, from: [25], parse: (text: string) => text, serialize: (value: unknown) => `${clean(value)}` },
        json: {
          to: 3802,
          from: [3802],
          parse: JSON.parse,
          serialize: (value: unknown) => JSON.stringify(value, (_, part) => clean(part)),
        },
      },
      fetch_types: false,
      onnotice: () => {}, // that something was there already, or goes along
    }
    this.isOwn = typeof address !== 'string'
    this.#pool = postgres(typeof address === 'string' ? address : 'postgres://api@localhost/postgres', {
      ...options,
      ...(this.isOwn && {
        ...{ prepare: false, max: 4, connect_timeout: 0 },
        password: async () => new URL(await address).password,
        socket: async () => connect(Number(new URL(await address).port), '127.0.0.1'),
      }),
    }) as unknown as Sql
    const most = this.isOwn ? 4 : 40 // a server works on what has come while the next questions are on their way
    // A list may ask for the author of each of its articles at once.
    this.#turns = new Turns({ most, mostOfOne: most / 2, mostWaiting: 20_000 })
    this.#fairPool = new Proxy(this.#pool, {
      apply: (pool, _, [texts, ...values]: Parameters<Sql>) => {
        const question = pool(texts, ...values)
        return Array.isArray(texts) && 'raw' in texts ? this.#wait(question) : question
      },
    })
  }

  /** Tests share a Postgres, but no accounts: each folder of a backend has tables of its own. */
  static async ofTest(address: string | Promise<string>, folder: string): Promise<ApiDatabase> {
    const database = new ApiDatabase(address, `api_${digest(folder).slice(0, 12)}`, 600) // on a busy machine
    const [known] = await database.sql`select from pg_namespace where nspname = ${database.schema}`
    const files = readdirSync(migrations).filter((file) => file.includes('_api_'))
    const texts = files.sort().map((file) => readFileSync(join(migrations, file), 'utf8'))
    if (!known) await database.#pool.unsafe(texts.join('\n').replaceAll(/\bapi\b/g, database.schema)).simple()
    return database
  }

  /**
   * Asks: `` sql<Row[]>`select … where id = ${id}` ``. A value is never a part of the SQL. Whatever is asked while a
   * transaction goes on belongs to it.
   */
  get sql(): ISql {
    const transaction = this.#transaction.getStore()
    return transaction?.isOpen ? transaction.sql : this.#fairPool
  }

  /** It is only asked when somebody awaits it: what is a part of another one never is. */
  #wait<Question extends PromiseLike<unknown>>(question: Question): Question {
    const ask = question.then.bind(question)
    // biome-ignore lint/suspicious/noThenProperty: it has one already
    question.then = (done, failed) => this.#turns.take(() => new Promise(ask)).then(done, failed)
    return question
  }

  /**
   * What the work writes stays as a whole or not at all. It may ask nothing but this database: the embedded one has a single
   * session, and all others wait.
   */
  async transaction<Result>(work: () => Promise<Result>): Promise<Result> {
    if (this.#transaction.getStore()?.isOpen) return work()
    const result = await this.#turns.take(() =>
      this.#pool.begin(async (sql) => {
        const transaction = { sql, isOpen: true }
        try {
          return { value: await this.#transaction.run(transaction, work) }
        } finally {
          transaction.isOpen = false
        }
      }),
    )
    return result.value
  }

  /** Until the transaction is over, nobody else gets a lock of the same name, on whatever server. */
  async lock(name: string) {
    await this.sql`select pg_advisory_xact_lock(hashtextextended(${`${this.schema} ${name}`}, 0))`
  }

  /** Does one such work at a time, on whatever server. In contrast to a transaction, it may ask others than this database. */
  alone<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
    return this.#inTurn(async () => {
      if (this.isOwn) return work()
      const key = `${this.schema} ${name}`
      const connection = await this.#pool.reserve()
      try {
        await connection`select pg_advisory_lock(hashtextextended(${key}, 0))`
        return await work()
      } finally {
        await connection`select pg_advisory_unlock(hashtextextended(${key}, 0))`.catch(() => {}) // it is lost, and the lock with it
        connection.release()
      }
    })
  }

  /** Tells all servers of this database something, in this order. Each text has 8000 bytes at most. */
  async notify(channel: string, texts: readonly string[]) {
    await this.sql`select pg_notify(${this.#channel(channel)}, text) from unnest(${texts as string[]}::text[]) as text`
  }

  /** Hears what servers tell, this one too. `begin` is called each time that the connection is there, or there again. */
  async listen(channel: string, { hear, begin }: { hear(text: string): void; begin(): void }) {
    await this.#pool.listen(this.#channel(channel), hear, begin)
  }

  #channel(name: string) {
    return `${this.schema} ${name}`
  }

  /** For tests: nothing of it stays. */
  async remove() {
    await this.sql`drop schema ${this.sql(this.schema)} cascade`
  }

  close(): Promise<void> {
    return this.#pool.end({ timeout: 5 })
  }
}
