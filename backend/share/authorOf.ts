import type { Context } from 'hono'
import type { Author } from '#/model/articles/Author'
import type { Env } from '../answers'
import { uploadOf } from './uploadOf'

/** Who made an article or a library. What comes with the backend is the makers' own. */
export async function authorOf(c: Context<Env>, { ownerId }: { readonly ownerId: string }): Promise<Author | null> {
  if (ownerId === 'tavrino') return { id: ownerId, name: 'Tavrino', avatar: null }
  const account = ownerId === c.var.account.id ? c.var.account : await c.var.accounts.find(ownerId)
  if (!account) return null
  return { id: account.id, name: account.username || null, avatar: uploadOf(c, account.avatarUrl) ?? null }
}
