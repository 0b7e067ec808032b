import type { WSContext } from 'hono/ws'
import { inTurn } from '#/base/timing/inTurn'
import type { Accounts } from './accounts/Accounts'
import { digest } from './digest'

/** The chat sockets that are open now. A learner with two phones has two. */
export class OpenSockets {
  /** By socket: the digest of the token with which it was opened. */
  readonly #sessions = new Map<unknown, { readonly ws: WSContext; readonly session: string }>()
  readonly #inTurn = inTurn()

  constructor(private readonly accounts: Pick<Accounts, 'sessionsOf'>) {}

  add(ws: WSContext, token: string) {
    this.#sessions.set(ws.raw, { ws, session: digest(token) })
  }

  remove(ws: WSContext) {
    this.#sessions.delete(ws.raw)
  }

  /** Says something that nobody asked for on all phones of a learner, in the order of the calls. */
  tell(
    accountId: string,
    dataBody: unknown,
    { requestId = null as string | null, except = undefined as unknown } = {},
  ) {
    const packet = JSON.stringify({ requestId, type: 'message', token: null, timestamp: Date.now(), dataBody })
    const telling = this.#inTurn(async () => {
      if (this.#sessions.size === 0) return
      const open = await this.accounts.sessionsOf(accountId)
      for (const [raw, { ws, session }] of this.#sessions) if (raw !== except && open.has(session)) ws.send(packet)
    })
    telling.catch((error) => console.warn('The phones of a learner hear nothing:', error))
  }
}
