import { once } from 'node:events'
import { proxy } from 'hono/proxy'
import { WebSocket } from 'ws'
import type { HostedProject } from './startProject'

interface Session {
  readonly access_token: string
  readonly refresh_token: string
  readonly user: { readonly id: string }
}

/** The hosted project, as the API server uses it: the one that runs here or a real one. */
export class Hosted {
  constructor(private readonly project: HostedProject | Promise<HostedProject>) {}

  /** Opens a session for an account, which needs an e-mail address there. Nobody writes to it. */
  async openSession(accountId: string): Promise<Session> {
    const question = { type: 'magiclink', email: `${accountId}@learners.invalid` }
    const link = await this.ask('/auth/v1/admin/generate_link', question)
    return this.ask('/auth/v1/verify', { type: link.verification_type, token_hash: link.hashed_token })
  }

  /** A learner's rows of a table. */
  rowsOf(userId: string, table: string, columns = '*'): Promise<Record<string, unknown>[]> {
    return this.ask(`/rest/v1/${table}?${new URLSearchParams({ user_id: `eq.${userId}`, select: columns })}`)
  }

  /** Asks with the right to everything. With a body it's a POST. */
  // biome-ignore lint/suspicious/noExplicitAny: each service answers in its own way
  async ask(path: string, body?: object): Promise<any> {
    const { url, secretKey } = await this.project
    const response = await fetch(url + path, {
      method: body ? 'POST' : 'GET',
      headers: { apikey: secretKey, authorization: `Bearer ${secretKey}`, 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    })
    const text = await response.text()
    if (!response.ok) throw new Error(`${path}: ${response.status} ${text}`)
    return text && JSON.parse(text)
  }

  /** Passes a request on. */
  async forward(path: string, request: Request): Promise<Response> {
    return proxy((await this.project).url + path, { raw: request })
  }

  async openSocket(path: string): Promise<WebSocket> {
    const socket = new WebSocket((await this.project).url.replace('http', 'ws') + path)
    await once(socket, 'open')
    return socket
  }

  async close() {
    await (await this.project).close?.()
  }
}
