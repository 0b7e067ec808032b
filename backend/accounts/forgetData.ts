import type { Context } from 'hono'
import type { Env } from '../answers'
import type { Account } from './Accounts'

/**
 * Deletes all that an account has, but for the account itself and its picture.
 *
 * @param heir the account that takes its place, for all who know it: guests with its code, and its phones.
 */
export async function forgetData({ var: services }: Context<Env>, { id }: Account, heir?: Account): Promise<void> {
  // First what may fail: half a history would be worse than all of it.
  await services.hosted.deleteUser(id)
  if (!heir) await services.articles.shelves.forget(id)
  services.groups.forget(id)
  services.libraries.forget(id)
  services.shares.forget(id)
  services.voiceSamples.forget(id)
  const { coach, events, reports } = services
  await Promise.all([coach, events, reports].map((journal) => journal.forget(id)))
}
