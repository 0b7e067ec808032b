import { randomUUID } from 'node:crypto'
import type { Fragment } from 'postgres'
import type { ApiDatabase } from './ApiDatabase'

/**
 * By it, each row of a table of work is one server's (`worker`), which has to say again and again that it is still at it: once
 * `leased_until` has passed, the row is another one's. `tries` counts the servers that have begun.
 */
export class Lease {
  readonly worker = randomUUID()

  constructor(
    private readonly db: ApiDatabase,
    /** For how long a server may be silent. */
    private readonly seconds: number,
  ) {}

  /** Which rows nobody is at. Who has the database alone knows that all other servers are gone. */
  get isFree(): Fragment {
    const isSilent = this.db.sql`leased_until <= now()`
    return this.db.isOwn ? this.db.sql`(${isSilent} or worker <> ${this.worker})` : isSilent
  }

  get isOwn(): Fragment {
    return this.db.sql`worker = ${this.worker}`
  }

  /** What an update sets when this server begins. */
  get begin(): Fragment {
    return this.db.sql`worker = ${this.worker}, ${this.goOn}, tries = tries + 1`
  }

  get goOn(): Fragment {
    return this.db.sql`leased_until = now() + ${this.seconds} * interval '1 second'`
  }

  /** This server ends: whoever comes next may begin at once. */
  get giveBack(): Fragment {
    return this.db.sql`worker = null, leased_until = '-infinity', tries = tries - 1`
  }
}
