import type { WSContext } from 'hono/ws'
import type { Accounts } from './accounts/Accounts'

/** The chat sockets that are open now. A learner with two phones has two. */
export class OpenSockets {
  readonly #tokens = new Map<unknown, { readonly ws: WSContext; readonly token: string }>()

  constructor(private readonly accounts: Accounts) {}

  add(ws: WSContext, token: string) {
    this.#tokens.set(ws.raw, { ws, token })
  }

  remove(ws: WSContext) {
    this.#tokens.delete(ws.raw)
  }

  /** Says something that nobody asked for on all phones of a learner. */
  tell(
    accountId: string,
    dataBody: unknown,
    { requestId = null as string | null, except = undefined as unknown } = {},
  ) {
    const packet = JSON.stringify({ requestId, type: 'message', token: null, timestamp: Date.now(), dataBody })
    for (const [raw, { ws, token }] of this.#tokens)
      if (raw !== except && this.accounts.signedIn(token)?.id === accountId) ws.send(packet)
  }
}
