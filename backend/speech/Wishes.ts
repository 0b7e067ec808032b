import type { ApiDatabase } from '../ApiDatabase'
import type { Wish } from './Speech'

/** What learners have just wished to hear. Each server speaks by itself what is fetched from it. */
export class Wishes {
  constructor(private readonly db: ApiDatabase) {}

  /** @param name of the file with this speech. */
  async note(name: string, { text, voice, rate }: Wish) {
    if (this.db.isOwn) return // nobody else is asked
    const { sql } = this.db
    await sql`delete from wishes where wished_at < now() - interval '1 hour'`
    await sql`
      insert into wishes ${sql({ name, wish: { text, voice, rate } })} on conflict (name) do update set wished_at = now()`
  }

  async find(name: string): Promise<Wish | undefined> {
    const [found] = await this.db.sql<{ wish: Wish }[]>`select wish from wishes where name = ${name}`
    return found?.wish
  }
}
