import type { PGlite } from '@electric-sql/pglite'
import { sign, verify } from 'hono/jwt'

/** Signs what others hand back later: access tokens and addresses of private files. */
export interface Tokens {
  sign(content: Record<string, unknown>): Promise<string>
  /** Throws when the text is not from here or has expired. */
  read(token: string): Promise<Record<string, unknown>>
}

export async function openTokens(db: PGlite): Promise<Tokens> {
  const { rows } = await db.query<{ jwt: string }>('select jwt from auth.secrets')
  const secret = rows[0]?.jwt ?? ''
  return { sign: (content) => sign(content, secret, 'HS256'), read: (token) => verify(token, secret, 'HS256') }
}
