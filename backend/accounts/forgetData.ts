import type { Context } from 'hono'
import type { Env } from '../answers'
import type { Account } from './Accounts'

/**
 * Deletes what an account has outside of the database, but for its picture. All else goes with the account itself.
 *
 * @param heir the account that takes its place.
 */
export async function forgetData({ var: services }: Context<Env>, { id }: Account, heir?: Account): Promise<void> {
  // First what may fail: half a history would be worse than all of it.
  await services.hosted.deleteUser(id)
  if (!heir) await services.articles.shelves.forget(id)
  services.voiceSamples.forget(id)
  services.coach.forget(id)
  const { events, reports } = services
  await Promise.all([events, reports].map((journal) => journal.forget(id)))
}
