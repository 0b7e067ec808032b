import type { Context } from 'hono'
import type { Author } from '#/model/articles/Author'
import type { Env } from '../answers'

/** Who made an article or a library. What comes with the backend is the makers' own. */
export function authorOf(c: Context<Env>, { ownerId }: { readonly ownerId: string }): Author | null {
  if (ownerId === 'tavrino') return { id: ownerId, name: 'Tavrino', avatar: null }
  const account = c.var.accounts.find(ownerId)
  return account ? { id: account.id, name: account.username || null, avatar: account.avatarUrl } : null
}
