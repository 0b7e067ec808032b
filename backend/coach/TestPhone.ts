import { once } from 'node:events'
import { WebSocket } from 'ws'
import type { Backend } from '../server'
import { coachId } from './Answerer'

/** For tests: a phone with an open chat. */
export class TestPhone {
  /** All packets, the oldest first. */
  // biome-ignore lint/suspicious/noExplicitAny: the test knows what comes
  readonly heard: any[] = []

  private constructor(private readonly socket: WebSocket) {
    socket.on('message', (data) => this.heard.push(JSON.parse(String(data))))
  }

  static async connect({ url }: Pick<Backend, 'url'>, token: string): Promise<TestPhone> {
    const header = `h.${Buffer.from(JSON.stringify({ token })).toString('base64url')}`
    const socket = new WebSocket(`${url.replace('http', 'ws')}/ws`, ['app', header])
    const phone = new TestPhone(socket)
    await once(socket, 'open')
    return phone
  }

  get isOpen(): boolean {
    return this.socket.readyState === WebSocket.OPEN
  }

  say(clientId: string, content: string) {
    this.#send('message', { clientId, toUserId: coachId, messageType: 'text', content }, clientId)
  }

  speak(clientId: string, recording: Uint8Array) {
    const content = { duration: 2, size: recording.length, format: 'm4a' }
    this.#send('message', { clientId, toUserId: coachId, messageType: 'voice', content }, clientId)
    this.socket.send(recording)
  }

  askAbout(articleId: string, content: string) {
    const toUserId = 'SENTENCE_AGENT'
    const question = { clientId: content, toUserId, functionId: `${articleId}&1`, messageType: 'text', content }
    this.#send('message', question, content)
  }

  comeBack() {
    this.#send('ack', { other: coachId })
  }

  /** What the coach has said, and is saying. */
  replies() {
    return this.heard.map(({ dataBody }) => dataBody).filter((body) => body?.fromUserId === coachId)
  }

  close() {
    this.socket.close()
  }

  #send(type: string, dataBody: object, requestId = 'r') {
    this.socket.send(JSON.stringify({ type, requestId, dataBody }))
  }
}
