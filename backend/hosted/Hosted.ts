import { proxy } from 'hono/proxy'
import type { HostedProject } from './startProject'

interface Session {
  readonly access_token: string
  readonly refresh_token: string
  readonly user: { readonly id: string }
}

/** The hosted project, as the API server uses it: the one that runs here or a real one. */
export class Hosted {
  constructor(private readonly project: HostedProject | Promise<HostedProject>) {}

  /** Opens a session for an account, which needs an address of its own there. Nobody writes to it. */
  async openSession(accountId: string): Promise<Session> {
    const link = await this.#ask('admin/generate_link', { type: 'magiclink', email: `${accountId}@learners.invalid` })
    return this.#ask('verify', { type: link.verification_type, token_hash: link.hashed_token })
  }

  /** Passes a request on. */
  async forward(path: string, request: Request): Promise<Response> {
    return proxy((await this.project).url + path, { raw: request })
  }

  async close() {
    await (await this.project).close?.()
  }

  // biome-ignore lint/suspicious/noExplicitAny: each service answers in its own way
  async #ask(service: string, question: object): Promise<any> {
    const { url, secretKey } = await this.project
    const response = await fetch(`${url}/auth/v1/${service}`, {
      method: 'POST',
      headers: { apikey: secretKey, authorization: `Bearer ${secretKey}`, 'content-type': 'application/json' },
      body: JSON.stringify(question),
    })
    if (!response.ok) throw new Error(`${service}: ${response.status} ${await response.text()}`)
    return response.json()
  }
}
