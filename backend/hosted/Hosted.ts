import { once } from 'node:events'
import { proxy } from 'hono/proxy'
import { WebSocket } from 'ws'
import { whoAsks } from '../asking'
import { Turns } from '../Turns'
import type { HostedProject } from './startProject'

interface Session {
  readonly access_token: string
  readonly refresh_token: string
  readonly user: { readonly id: string }
}

/** The hosted project refuses a question; 401 says that a learner's session has ended. */
export class HostedError extends Error {
  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message)
  }
}

type Project = Omit<HostedProject, 'databaseUrl'>

/** The hosted project, as the API server uses it: the one that runs here or a real one. */
export class Hosted {
  readonly #turns = new Turns({ most: 100, mostOfOne: 20, mostWaiting: 200 })

  constructor(private readonly project: Project | Promise<Project>) {}

  /**
   * Opens a session for an account, which needs an e-mail address there. Nobody writes to it.
   *
   * @param isOnly ends all others. What was handed out for them is still good for an hour at most.
   */
  async openSession(accountId: string, { isOnly = false } = {}): Promise<Session> {
    const question = { type: 'magiclink', email: `${accountId}@learners.invalid` }
    const link = await this.ask('/auth/v1/admin/generate_link', question)
    const session = await this.ask('/auth/v1/verify', { type: link.verification_type, token_hash: link.hashed_token })
    if (isOnly) await this.ask('/auth/v1/logout?scope=others', {}, { token: session.access_token })
    return session
  }

  /** Ends all sessions of an account. What was handed out for them is still good for an hour at most. */
  async endSessions(accountId: string): Promise<void> {
    const { access_token } = await this.openSession(accountId)
    await this.ask('/auth/v1/logout?scope=global', {}, { token: access_token })
  }

  /** Deletes what an account has here, with all rows. */
  async deleteUser(accountId: string): Promise<void> {
    const { user } = await this.openSession(accountId) // whoever it is by now: a deletion may have broken off
    await this.ask(`/auth/v1/admin/users/${user.id}`, undefined, { method: 'DELETE' })
  }

  /** A learner's rows of a table, or the first of them. */
  rowsOf(userId: string, table: string, columns = '*', most?: number): Promise<Record<string, unknown>[]> {
    const limit = most === undefined ? undefined : { limit: String(most) }
    return this.ask(`/rest/v1/${table}?${new URLSearchParams({ user_id: `eq.${userId}`, select: columns, ...limit })}`)
  }

  /** Asks with the right to everything, or as the learner whose token it gets. With a body it's a POST. */
  async ask(
    path: string,
    body?: object,
    { method = body ? 'POST' : 'GET', token }: { method?: string; token?: string } = {},
    // biome-ignore lint/suspicious/noExplicitAny: each service answers in its own way
  ): Promise<any> {
    const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) }
    const text = await (await this.send(path, { method, headers, body: body && JSON.stringify(body) })).text()
    return text && JSON.parse(text)
  }

  /** Asks for what isn't JSON, with the right to everything. Fails when it is refused. */
  async send(path: string, init: RequestInit): Promise<Response> {
    const { url, secretKey } = await this.project
    const headers = { apikey: secretKey, authorization: `Bearer ${secretKey}`, ...init.headers }
    const response = await fetch(url + path, { ...init, headers })
    if (!response.ok) throw new HostedError(`${path}: ${response.status} ${await response.text()}`, response.status)
    return response
  }

  /** Passes a request on, when it is its sender's turn. */
  async forward(path: string, request: Request): Promise<Response> {
    const { url, publicKey } = await this.project
    const { network } = whoAsks()
    const token = request.headers.get('authorization') ?? ''
    const account = token.endsWith(publicKey) ? '' : token // a learner may have many waiting, but a whole school more
    return this.#turns.take(async () => proxy(url + path, { raw: request }), { network, account })
  }

  async openSocket(path: string): Promise<WebSocket> {
    const socket = new WebSocket((await this.project).url.replace('http', 'ws') + path)
    await once(socket, 'open')
    socket.on('error', (error) => console.warn('A socket to the learners’ data broke:', error)) // else the backend ends
    return socket
  }

  async close() {
    await (await this.project).close?.()
  }
}
