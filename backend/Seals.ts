import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { ApiDatabase } from './ApiDatabase'

/** Signs what callers hand back later, to whichever API server. */
export class Seals {
  #secret: string | undefined

  /** @param purpose nothing that is signed for another one is right for this. */
  constructor(
    private readonly db: ApiDatabase,
    private readonly purpose: string,
  ) {}

  async seal(text: string): Promise<string> {
    this.#secret ??= await this.#readSecret()
    return createHmac('sha256', this.#secret).update(text).digest('base64url')
  }

  async isRight(text: string, seal: string): Promise<boolean> {
    const [given, right] = [Buffer.from(seal), Buffer.from(await this.seal(text))]
    return given.length === right.length && timingSafeEqual(given, right)
  }

  async #readSecret(): Promise<string> {
    const { sql } = this.db
    const fresh = { name: this.purpose, value: randomBytes(32).toString('base64') }
    const [known] = await sql<[{ value: string }]>`
      insert into secrets ${sql(fresh)} on conflict (name) do update set value = secrets.value returning value`
    return known.value
  }
}
