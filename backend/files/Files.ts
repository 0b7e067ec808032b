import { randomUUID } from 'node:crypto'
import { openAsBlob } from 'node:fs'
import { rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Fragment } from 'postgres'
import type { ApiDatabase } from '../ApiDatabase'
import { Chore } from '../Chore'
import type { Content, FileStore } from './FileStore'

/** To what a file belongs, with which it goes, or until when somebody has to want it. */
export type Belonging = { readonly accountId: string } | { readonly articleId: string } | { readonly expiresAt: Date }

export interface StoredFile {
  readonly name: string
  readonly id: string
  readonly size: number
  readonly storedAt: Date
  /** All of it, or from the first to the last of these bytes. */
  read(first?: number, last?: number): Promise<ReadableStream<Uint8Array>>
}

const mostAtOnce = 100

/**
 * The files that all API servers share, under names like paths. Whatever is written is noted first and removed one day if no
 * row came to name it; whatever loses its row is removed soon after. So nothing stays behind, whenever a server ends.
 */
export class Files {
  readonly #tidying = new Chore(() => this.#tidy(), 60_000, 'Old files stay for a while')

  constructor(
    private readonly db: ApiDatabase,
    private readonly store: FileStore,
  ) {}

  /** Takes the place of one with the same name. Not for transactions: a store may take long. */
  async put(name: string, content: Content, belonging: Belonging) {
    const id = randomUUID()
    await this.db.sql`insert into stray_files values (${id}, now() + interval '1 day')`
    await this.store.write(id, content)
    await this.db.transaction(async () => {
      const { sql } = this.db
      await sql`delete from stray_files where id = ${id}`
      await sql`
        insert into files ${sql({ name, id, size: content.size, ...belonging })}
        on conflict (name) do update set id = excluded.id, size = excluded.size, stored_at = excluded.stored_at`
    })
  }

  async find(name: string): Promise<StoredFile | undefined> {
    return (await this.#find(this.db.sql`name = ${name}`))[0]
  }

  /** All whose names begin so. */
  list(start: string): Promise<StoredFile[]> {
    return this.#find(this.db.sql`name >= ${start} and name < ${`${start}\u{10ffff}`} order by name`)
  }

  /** What has taken the place of one of them since it was found stays. */
  async remove(files: readonly StoredFile[]) {
    await this.db.sql`delete from files where id = any(${files.map(({ id }) => id)})`
  }

  /** Removes what lies there for nobody. What fails now is tried again. */
  tidy(): Promise<void> {
    return this.#tidying.run()
  }

  close(): Promise<void> {
    return this.#tidying.close()
  }

  async #find(condition: Fragment): Promise<StoredFile[]> {
    const rows = await this.db.sql<Omit<StoredFile, 'read'>[]>`
      select name, id, size, stored_at from files where ${condition}`
    return rows.map((row) => ({
      ...row,
      read: async (first = 0, last = row.size - 1) =>
        row.size > 0 ? this.store.read(row.id, first, last) : (new Blob().stream() as ReadableStream<Uint8Array>),
    }))
  }

  async #tidy() {
    const { sql } = this.db
    await sql`delete from files where expires_at <= now()`
    for (let isMore = true; isMore; ) {
      const found = await sql<{ id: string }[]>`select id from stray_files where remove_at <= now() limit ${mostAtOnce}`
      const ids = found.map(({ id }) => id)
      if (ids.length > 0) await this.store.remove(ids)
      await sql`delete from stray_files where id = any(${ids})`
      isMore = ids.length === mostAtOnce
    }
  }
}

/** Lends a file to somebody who sends it on as a Blob. It needn't fit into the memory. */
export async function lend<Result>(file: StoredFile, use: (blob: Blob) => Promise<Result>): Promise<Result> {
  const copy = join(tmpdir(), `tavrino-${randomUUID()}`)
  try {
    await writeFile(copy, await file.read())
    return await use(await openAsBlob(copy))
  } finally {
    await rm(copy, { force: true })
  }
}
