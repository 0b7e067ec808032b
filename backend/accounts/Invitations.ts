import { randomInt } from 'node:crypto'
import type { ApiDatabase } from '../ApiDatabase'
import type { Account } from './Accounts'

/** Without what looks alike, since some will type it. */
const letters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const makeCode = () => Array.from({ length: 6 }, () => letters[randomInt(letters.length)]).join('')

/** The codes by which learners invite others, and who came by them. */
export class Invitations {
  constructor(private readonly db: ApiDatabase) {}

  /** The oldest one, if the account has several. */
  codeOf({ id }: Account): Promise<string> {
    return this.db.transaction(async () => {
      const { sql } = this.db
      await this.db.lock(`invitation ${id}`) // two requests at once would make two codes
      const [known] = await sql<{ code: string }[]>`
        select code from invitation_codes where account_id = ${id} order by made_at limit 1`
      let code = known?.code
      while (!code) {
        const own = { code: makeCode(), accountId: id }
        const [made] = await sql<{ code: string }[]>`
          insert into invitation_codes ${sql(own)} on conflict do nothing returning code` // somebody else may have it
        code = made?.code
      }
      return code
    })
  }

  /** Counts a learner who came by a code: once, and nobody by their own. */
  async accept({ id }: Account, code: string) {
    await this.db.sql`
      insert into guests (account_id, host_id)
      select ${id}::uuid, account_id from invitation_codes where code = ${code.trim().toUpperCase()} and account_id <> ${id}
      on conflict do nothing`
  }

  /** How many have come by the learner's codes. */
  async countGuests({ id }: Account): Promise<number> {
    const [found] = await this.db.sql<{ count: number }[]>`select count(*) from guests where host_id = ${id}`
    return found?.count ?? 0
  }
}
