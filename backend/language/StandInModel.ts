import { once } from 'node:events'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { ModelAddress } from './modelServer'

/** For tests: a model server that says what the test wants, when it wants it. */
export class StandInModel {
  /** The answers that were asked for, the newest one last. */
  readonly answers: ServerResponse[] = []
  readonly #server = createServer((request, response) => {
    request.resume()
    this.answers.push(response)
  })

  async start(): Promise<ModelAddress> {
    this.#server.listen(0, '127.0.0.1')
    await once(this.#server, 'listening')
    return { url: `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}/v1`, model: 'stand-in' }
  }

  /** The next piece of the newest answer. */
  say(content: string) {
    this.answers.at(-1)?.write(`data: ${JSON.stringify({ choices: [{ delta: { content } }] })}\n\n`)
  }

  /** What it understands of the newest recording. */
  hear(text: string) {
    this.answers.at(-1)?.end(JSON.stringify({ text }))
  }

  end() {
    this.answers.at(-1)?.end('data: [DONE]\n\n')
  }

  fail() {
    this.answers.at(-1)?.destroy()
  }

  close() {
    this.#server.closeAllConnections()
    this.#server.close()
  }
}
