import { AsyncLocalStorage } from 'node:async_hooks'
import type { Account } from './accounts/Accounts'

/** For whom something is done. The texts are empty where that isn't known. */
export interface Asker {
  readonly network: string
  readonly account: string
  /** Not so for the account that a device got by itself. */
  readonly isNamed: boolean
}

const asking = new AsyncLocalStorage<Asker>()

/** Does something, and all that follows from it, for somebody: nobody has to hand on who it was. */
export const workFor = <Answer>(asker: Asker, work: () => Answer): Answer => asking.run(asker, work)

export const whoAsks = (): Asker => asking.getStore() ?? { network: '', account: '', isNamed: false }

export const askerOf = (request: Pick<Request, 'headers'>, account?: Account): Asker => ({
  network: networkOf(request) ?? '',
  account: account?.id ?? '',
  isNamed: Boolean(account?.username),
})

/** The network that asks, as the web server in front tells. One customer may have 65,000 of those with IPv6 that look like one. */
export function networkOf({ headers }: Pick<Request, 'headers'>): string | undefined {
  const address = headers.get('x-forwarded-for')?.split(',').at(-1)?.trim()
  return address?.includes('.') ? address : address?.split('::')[0]?.split(':').slice(0, 3).join(':')
}
