import type { Context } from 'hono'
import type { Env } from '../answers'
import type { Account } from './Accounts'

/** Deletes what an account has outside of the server's own tables. All else goes with the account itself. */
export async function forgetData({ var: services }: Context<Env>, { id }: Account): Promise<void> {
  // First what may fail: half a history would be worse than all of it.
  await services.hosted.deleteUser(id)
  services.coach.forget(id)
}
