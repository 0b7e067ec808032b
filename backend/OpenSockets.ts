import type { WSContext } from 'hono/ws'
import type { Accounts } from './accounts/Accounts'
import { digest } from './digest'
import { inBatches } from './inBatches'
import type { Neighbours } from './Neighbours'

interface Message {
  readonly accountId: string
  readonly packet: string
  /** The socket that needn't hear it. */
  readonly except?: unknown
}

/** The chat sockets that are open now. A learner with two phones has two, maybe on two servers. */
export class OpenSockets {
  /** By socket: the digest of the token with which it was opened. */
  readonly #sessions = new Map<unknown, { readonly ws: WSContext; readonly session: string }>()
  readonly #deliver = inBatches<Message>((messages) => this.#deliverAll(messages))

  constructor(
    private readonly accounts: Pick<Accounts, 'sessionsOf'>,
    private readonly neighbours: Pick<Neighbours, 'tell' | 'hear'>,
  ) {
    neighbours.hear<Message>('phones', (message) => this.#deliver(message))
  }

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
    this.#deliver({ accountId, packet, except })
    this.neighbours.tell('phones', { accountId, packet } satisfies Message)
  }

  /** Phones come back at once, and ask for what they have missed. */
  breakAll() {
    for (const { ws } of this.#sessions.values()) ws.close(1012)
  }

  async #deliverAll(messages: readonly Message[]) {
    if (this.#sessions.size === 0) return
    const owners = await this.accounts.sessionsOf([...new Set(messages.map(({ accountId }) => accountId))])
    for (const { accountId, packet, except } of messages)
      for (const [raw, { ws, session }] of this.#sessions)
        if (raw !== except && owners.get(session) === accountId) ws.send(packet)
  }
}
