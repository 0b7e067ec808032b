import type { Clock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { isJsonObject } from '#/base/json'
import { log, logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Off } from '#/base/Store'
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

interface RequestOptions {
  /** Also sends it over the next connection, and waits 20 seconds. */
  readonly resendOnReconnect?: boolean
  /** Goes right after the packet that announces it, such as a recording. */
  readonly attachment?: Blob
}

interface PendingRequest {
  /** Sends it over the next connection; absent when it may only be sent once. */
  readonly sendAgain: (() => void) | undefined
  settle(answer: SocketAnswer | Promise<SocketAnswer>): void
}

const heartbeatMs = 10_000
/** So many pings in a row may stay without any sign of the server. */
const longestSilence = 2
const answerLimitMs = 10_000
const noAnswer = refusal({ code: -2 })

function readAnswer({ dataBody }: SocketDataPacket): SocketAnswer {
  const { errorCode, errorMessage } = isJsonObject(dataBody) ? dataBody : {}
  if (typeof errorCode !== 'number' || errorCode === 0) return success(dataBody)
  return refusal({ code: errorCode, message: typeof errorMessage === 'string' ? errorMessage : undefined })
}

/** What was said stays out of the log. */
const describe = ({ type, requestId }: SocketDataPacket, frame: string) =>
  `${type} ${requestId ?? ''} ${frame.length} characters`

/** The app's one client of the chat socket: requests and their answers, and what the server says unasked. */
export class SocketManager {
  readonly #requests = new Map<string, PendingRequest>()
  readonly #received = new Events<{ readonly answer: SocketAnswer; readonly requestId: string | null }>()
  readonly #opens = new Events<void>()
  #isNeeded = false
  /** The language and token with which the socket was opened; nothing while it is closed. */
  #openedWith: string | undefined
  #renewal: Promise<void> | undefined
  #stopHeartbeat: Off = () => {}
  /** Since the server was last heard. */
  #pings = 0
  /** Not every server does. */
  #answersPings = false

  constructor(
    private readonly connection: Pick<
      WebSocketBootstrap,
      'isOpen' | 'initWebSocket' | 'closeConnect' | 'wake' | 'reconnect' | 'sendMessage'
    >,
    private readonly session: Session,
    private readonly clock: Pick<Clock, 'now' | 'after' | 'every'>,
  ) {}

  /** Whether what is sent now leaves the phone. */
  get isOpen(): boolean {
    return this.connection.isOpen
  }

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
    return this.#received.subscribe(({ answer, requestId }) => listener(answer, requestId))
  }

  /** Tells of every new connection: what the server said since the last one was lost has to be asked for. */
  onOpen(listener: () => void): Off {
    return this.#opens.subscribe(listener)
  }

  /** Sends a packet that needs no answer; false when it didn't leave. */
  sendPacket(content: PacketContent): boolean {
    return this.#send(this.#packet(null, content))
  }

  /** Sends bytes as they are, such as a recording; false when they didn't leave. */
  sendBinaryData(bytes: Blob | Uint8Array<ArrayBuffer>): boolean {
    return this.connection.sendMessage(bytes)
  }

  /** Waits for the answer, 10 seconds at most. */
  sendRequest(
    { requestId = crypto.randomUUID(), ...content }: PacketContent & { readonly requestId?: string },
    { resendOnReconnect = false, attachment }: RequestOptions = {},
  ): Promise<SocketAnswer> {
    const packet = this.#packet(requestId, content)
    const send = () => {
      if (this.#send(packet) && attachment) this.sendBinaryData(attachment)
    }
    const earlier = this.#requests.get(requestId)
    const answer = new Promise<SocketAnswer>((resolve) => {
      const limitMs = resendOnReconnect ? 2 * answerLimitMs : answerLimitMs
      const stopWaiting = this.clock.after(limitMs, () => this.#settle(requestId, noAnswer))
      this.#requests.set(requestId, {
        sendAgain: resendOnReconnect ? send : undefined,
        settle(value) {
          stopWaiting()
          resolve(value)
        },
      })
    })
    earlier?.settle(answer) // sent twice, answered once
    send()
    return answer
  }

  #packet(requestId: string | null, { type, dataBody = null }: PacketContent): SocketDataPacket {
    return { requestId, type, token: null, timestamp: this.clock.now(), dataBody }
  }

  #send(packet: SocketDataPacket): boolean {
    const frame = JSON.stringify(packet)
    log(` sendMessage: ${describe(packet, frame)}`)
    return this.connection.sendMessage(frame)
  }

  #opened() {
    this.#stopHeartbeat()
    this.#stopHeartbeat = this.clock.every(heartbeatMs, () => this.#ping())
    this.#pings = 0
    this.#ping()
    for (const { sendAgain } of this.#requests.values()) sendAgain?.()
    this.#opens.tell()
  }

  /** A connection can look alive for minutes after its other end has gone. */
  #ping() {
    if (this.#answersPings && this.#pings >= longestSilence) return this.connection.reconnect()
    this.#pings++
    this.sendPacket({ type: 'ping' })
  }

  #receive(frame: unknown) {
    this.#pings = 0
    const packet = readSocketDataPacket(frame)
    if (!packet) return log(' onReceiveMessage：数据解析失败')
    log(` onReceiveMessage: ${describe(packet, String(frame))}`)
    const { requestId, type } = packet
    if (type === 'ping') this.#answersPings = true
    const answer = readAnswer(packet)
    if (!this.#settle(requestId, answer)) {
      if (type === 'message') this.#received.tell({ answer, requestId })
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
