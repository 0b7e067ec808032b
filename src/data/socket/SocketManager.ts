import type { Clock } from '#/base/Clock'
import { isJsonObject } from '#/base/json'
import { log, logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Off } from '#/base/Store'
import { maskedJson } from '#/data/http/requestLog'
import { readSocketDataPacket, type SocketDataPacket } from './SocketDataPacket'
import type { WebSocketBootstrap } from './WebSocketBootstrap'

/** The code -2 says that no answer came; all others are the server's. */
export interface SocketFailure {
  readonly code: number
  readonly message?: string
}

/** The body of a packet, or the error that it tells of. */
export type SocketAnswer = Outcome<unknown, SocketFailure>

export interface PacketContent {
  readonly type: 'ping' | 'message' | 'ack'
  readonly dataBody?: unknown
}

/** The server learns of the token and the language only when the socket opens. */
interface Session {
  /** Empty while there is none. */
  readonly token: string | null | undefined
  /** The one of the dictionary. */
  readonly dbLanguage: string
  /** Called when the server no longer accepts the token. */
  refreshToken(): Promise<void>
}

interface PendingRequest {
  /** Sent again over the next connection. */
  readonly resendable: SocketDataPacket | undefined
  settle(answer: SocketAnswer | Promise<SocketAnswer>): void
}

const heartbeatMs = 10_000
const answerLimitMs = 10_000
const noAnswer = refusal({ code: -2 })

function readAnswer({ dataBody }: SocketDataPacket): SocketAnswer {
  const { errorCode, errorMessage } = isJsonObject(dataBody) ? dataBody : {}
  if (typeof errorCode !== 'number' || errorCode === 0) return success(dataBody)
  return refusal({ code: errorCode, message: typeof errorMessage === 'string' ? errorMessage : undefined })
}

/** The app's one client of the chat socket: requests and their answers, and what the server says unasked. */
export class SocketManager {
  readonly #requests = new Map<string, PendingRequest>()
  readonly #listeners = new Set<(answer: SocketAnswer, requestId: string | null) => void>()
  #isNeeded = false
  /** The language and token with which the socket was opened; nothing while it is closed. */
  #openedWith: string | undefined
  #renewal: Promise<void> | undefined
  #stopHeartbeat: Off = () => {}

  constructor(
    private readonly connection: Pick<WebSocketBootstrap, 'initWebSocket' | 'closeConnect' | 'wake' | 'sendMessage'>,
    private readonly session: Session,
    private readonly clock: Pick<Clock, 'now' | 'after' | 'every'>,
  ) {}

  /** For everyone who needs the socket, as often as they like. */
  start() {
    this.#isNeeded = true
    this.followSession()
    this.connection.wake()
  }

  /**
   * For every change of the session: opens the socket anew if the server has to learn of it. Those who listen go on
   * listening; those who wait for an answer get none.
   */
  followSession() {
    const token = this.#isNeeded && this.session.token
    const openedWith = token ? `${this.session.dbLanguage} ${token}` : undefined
    if (openedWith === this.#openedWith) return
    this.#openedWith = openedWith
    this.#stopHeartbeat()
    this.connection.closeConnect()
    for (const requestId of [...this.#requests.keys()]) this.#settle(requestId, noAnswer)
    if (!token) return
    log(' start initWebSocket...')
    this.connection.initWebSocket({
      token,
      onOpen: () => this.#opened(),
      onClose: () => this.#stopHeartbeat(),
      onMessage: (frame) => this.#receive(frame),
    })
  }

  /** Hears every "message" packet that answers no request. */
  onReceiveData(listener: (answer: SocketAnswer, requestId: string | null) => void): Off {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Sends a packet that needs no answer; false when it didn't leave. */
  sendPacket(content: PacketContent): boolean {
    return this.#send(this.#packet(null, content))
  }

  /** Sends bytes as they are, such as a recording; false when they didn't leave. */
  sendBinaryData(bytes: Blob | Uint8Array<ArrayBuffer>): boolean {
    return this.connection.sendMessage(bytes)
  }

  /**
   * Waits for the answer, 10 seconds at most.
   *
   * @param resendOnReconnect also sends it over the next connection, and waits 20 seconds.
   */
  sendRequest(
    { requestId = crypto.randomUUID(), ...content }: PacketContent & { readonly requestId?: string },
    { resendOnReconnect = false } = {},
  ): Promise<SocketAnswer> {
    const packet = this.#packet(requestId, content)
    const earlier = this.#requests.get(requestId)
    const answer = new Promise<SocketAnswer>((resolve) => {
      const limitMs = resendOnReconnect ? 2 * answerLimitMs : answerLimitMs
      const stopWaiting = this.clock.after(limitMs, () => this.#settle(requestId, noAnswer))
      this.#requests.set(requestId, {
        resendable: resendOnReconnect ? packet : undefined,
        settle(value) {
          stopWaiting()
          resolve(value)
        },
      })
    })
    earlier?.settle(answer) // sent twice, answered once
    this.#send(packet)
    return answer
  }

  #packet(requestId: string | null, { type, dataBody = null }: PacketContent): SocketDataPacket {
    return { requestId, type, token: null, timestamp: this.clock.now(), dataBody }
  }

  #send(packet: SocketDataPacket): boolean {
    log(` sendMessage: ${maskedJson(packet)}`)
    return this.connection.sendMessage(JSON.stringify(packet))
  }

  #opened() {
    const ping = () => this.sendPacket({ type: 'ping' })
    ping()
    this.#stopHeartbeat()
    this.#stopHeartbeat = this.clock.every(heartbeatMs, ping)
    for (const { resendable } of this.#requests.values()) if (resendable) this.#send(resendable)
  }

  #receive(frame: unknown) {
    const packet = readSocketDataPacket(frame)
    if (!packet) return log(' onReceiveMessage：数据解析失败')
    log(` onReceiveMessage: ${maskedJson(packet)}`)
    const { requestId, type } = packet
    const answer = readAnswer(packet)
    if (!this.#settle(requestId, answer)) {
      if (type !== 'message') return
      for (const listener of [...this.#listeners]) listener(answer, requestId)
    }
    if (!answer.ok && answer.error.code === 401) this.#renewSession()
  }

  /** False when no request waits under this id. */
  #settle(requestId: string | null, answer: SocketAnswer): boolean {
    const request = requestId === null ? undefined : this.#requests.get(requestId)
    if (!request || requestId === null) return false
    this.#requests.delete(requestId)
    request.settle(answer)
    return true
  }

  /** Once for all packets that are refused meanwhile. */
  #renewSession() {
    this.#renewal ??= this.session
      .refreshToken()
      .catch((exception) => logHandle(exception, 'The session of the chat could not be renewed'))
      .finally(() => {
        this.#renewal = undefined
      })
  }
}
