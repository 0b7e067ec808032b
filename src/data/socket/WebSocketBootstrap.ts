import type { Clock } from '#/base/Clock'
import { toBase64 } from '#/base/encoding'
import { log } from '#/base/log'
import type { Off } from '#/base/Store'
import type { Hosts } from '#/data/network/Hosts'
import type { Device } from '#/platform/Device'

/** "failed" after an error, "disConnected" when one side has closed it. */
type SocketStatus = 'disConnected' | 'connecting' | 'connected' | 'failed'

/** Who speaks over the connection. */
export interface SocketClient {
  /** The API token with which it opens. */
  readonly token: string
  onOpen(): void
  /** Also called after an attempt that failed. */
  onClose(): void
  onMessage(frame: unknown): void
}

const attemptPauseMs = 5000
const maxAttempts = 10
/** A browser alone would wait for minutes. */
const attemptLimitMs = 10_000

/**
 * No page can set the headers of a socket, so they travel as a subprotocol. They don't belong in the address, which
 * ends up in the logs of all servers on the way.
 */
function subprotocols(headers: Readonly<Record<string, string>>): string[] {
  const text = toBase64(new TextEncoder().encode(JSON.stringify(headers)))
  return ['app', `h.${text.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')}`]
}

/**
 * Holds the one connection for the chat and opens it again whenever it is lost. After ten vain attempts, and in the
 * background, it rests until somebody needs it. It never asks whether there is a network: the local backend answers
 * without any.
 */
export class WebSocketBootstrap {
  #status: SocketStatus = 'disConnected'
  #client: SocketClient | undefined
  #socket: WebSocket | undefined
  #attempts = 0
  /** Calls off the limit of an attempt or the pause before the next one. */
  #stopWaiting: Off = () => {}
  /** Ends the waiting for a sign of the server. */
  #stopAwaiting: Off | undefined

  /** @param config where the socket lies at the moment. */
  constructor(
    private readonly config: { readonly wsUrl: string },
    private readonly header: { readonly settable: Readonly<Record<string, string>> },
    private readonly device: Pick<Device, 'state' | 'onState'>,
    private readonly clock: Pick<Clock, 'after'>,
    private readonly hosts: Pick<Hosts, 'of'>,
    private readonly open = (url: string, protocols: string[]) => new WebSocket(url, protocols),
  ) {
    device.onState((state) => {
      if (state === 'resumed') this.wake()
    })
  }

  get isOpen(): boolean {
    return this.#status === 'connected'
  }

  initWebSocket(client: SocketClient) {
    this.#client = client
    this.#status = 'disConnected'
    this.wake()
  }

  closeConnect() {
    log(' closeConnect')
    this.#client = undefined
    this.#release()
    this.#status = 'disConnected'
  }

  /** Somebody needs the connection: it is opened at once unless it stands or is about to. */
  wake() {
    if (this.#status === 'connecting' || this.#status === 'connected') return
    this.#attempts = 0
    this.#connect()
  }

  /** For a settled change: the old connection may seem to stand for minutes. */
  reconnectOnNetworkChange() {
    log(' 网络变化，触发重连')
    this.reconnect()
  }

  /** Leaves the connection, whatever it looks like, for a new one. */
  reconnect() {
    if (!this.#client) return
    this.#release()
    this.#status = 'disConnected'
    this.#client.onClose()
    this.wake()
  }

  /** False when it didn't leave. */
  sendMessage(frame: string | Blob | Uint8Array<ArrayBuffer>): boolean {
    if (this.isOpen) {
      this.#socket?.send(frame)
      this.#awaitSign()
      return true
    }
    log(this.#status === 'failed' ? ' sendMessage...ws连接失败，无法发送...' : ' sendMessage...ws连接已关闭...')
    this.wake()
    return false
  }

  /** Where the network connects and brings nothing, this finds out long before anybody gives up waiting. */
  #awaitSign() {
    if (this.#stopAwaiting) return
    const stop = this.#host.await(() => this.#lose('failed', 'the host is silent'))
    this.#stopAwaiting = () => {
      stop()
      this.#stopAwaiting = undefined
    }
  }

  get #host() {
    return this.hosts.of(this.config.wsUrl.replace(/^ws/, 'http'))
  }

  #heard() {
    this.#stopAwaiting?.()
    this.#host.heard()
  }

  #connect() {
    const client = this.#client
    if (!client) return
    log(' _buildConnect')
    this.#release()
    this.#status = 'connecting'
    this.#stopWaiting = this.clock.after(attemptLimitMs, () => this.#lose('failed', 'no answer'))
    try {
      const socket = this.open(this.config.wsUrl, subprotocols({ ...this.header.settable, token: client.token }))
      this.#awaitSign()
      socket.onopen = () => {
        log(' WebSocket连接成功')
        this.#heard()
        this.#stopWaiting()
        this.#status = 'connected'
        this.#attempts = 0
        client.onOpen()
      }
      socket.onmessage = ({ data }) => {
        this.#heard()
        client.onMessage(data)
      }
      // After an error, too, and browsers say no more of it than this.
      socket.onclose = ({ wasClean, code, reason }) =>
        this.#lose(wasClean ? 'disConnected' : 'failed', `${code} ${reason}`)
      this.#socket = socket
    } catch (exception) {
      this.#lose('failed', String(exception)) // the address is none
    }
  }

  #lose(status: 'disConnected' | 'failed', reason: string) {
    log(`${status === 'failed' ? ' WebSocket连接错误' : ' webSocketOnDone WebSocket连接关闭'} ${reason}`)
    this.#release()
    this.#status = status
    this.#client?.onClose()
    if (this.device.state !== 'resumed') return
    log(` _reconnect ${this.#attempts}`)
    if (this.#attempts >= maxAttempts) return log(' 重连次数超过最大次数')
    this.#stopWaiting = this.clock.after(attemptPauseMs, () => {
      this.#attempts++
      this.#connect()
    })
  }

  /** Leaves the connection, or the plan for one. What it still has to say concerns nobody. */
  #release() {
    this.#stopWaiting()
    this.#stopAwaiting?.()
    const socket = this.#socket
    if (!socket) return
    this.#socket = undefined
    socket.onopen = socket.onmessage = socket.onclose = null
    socket.close()
  }
}
