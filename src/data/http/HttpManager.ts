import type { Clock } from '#/base/Clock'
import { logError, logInfo } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { settings } from '#/base/settings'
import { Exchange } from './Exchange'
import type { ApiSession, FailureNotices } from './FailureNotices'
import { type FormFields, formText } from './formText'
import { type JsonObject, type ResultData, readResultData } from './ResultData'
import { logAnswer, logRequest } from './requestLog'
import { sendWithProgress } from './sendWithProgress'
import { signature, signedFields } from './signature'

export interface Timeouts {
  /** For a connection to the server. */
  readonly connectMs: number
  /** For the answer to begin, and for each further piece of it. */
  readonly receiveMs: number
}

export interface RequestOptions {
  readonly method?: 'GET' | 'POST' | 'PUT'
  /** The query. */
  readonly params?: FormFields
  readonly form?: FormFields
  readonly json?: JsonObject
  readonly headers?: Readonly<Record<string, string>>
  readonly timeouts?: Timeouts
  /** Leaves the learner's session out. */
  readonly skipTokenHeader?: boolean
  readonly signal?: AbortSignal
}

export interface ResultOptions {
  /** Tells the learner why it failed. */
  readonly showError?: boolean
  /** False also takes JSON without the API's envelope, as the result. */
  readonly expectWrappedResponse?: boolean
}

interface Outgoing {
  readonly method: string
  readonly url: URL
  readonly headers: Headers
  readonly body: string | FormData | undefined
  /** The token that the answer may call expired; undefined where the learner's session plays no part. */
  readonly token: string | undefined
}

const usualTimeouts: Timeouts = { connectMs: 10_000, receiveMs: 30_000 }
const uploadTimeouts = { connectMs: 30_000, sendMs: 300_000, receiveMs: 60_000 }
const downloadTimeouts: Timeouts = { connectMs: 30_000, receiveMs: 300_000 }

const isDeviceSignIn = (path: string) => /\/v1\/user\/(deviceLogin|autoLogin)$/.test(path)
const isThisMachine = (host: string) => /^(.+\.)?localhost$|^127\.|^\[::1]$/.test(host)

/** The app's one client of the API. Nothing of it fails because of the network or the server: see `ResultData`. */
export class HttpManager {
  /** @param addresses where the API lies at the moment: whole addresses, such as "https://api.example.com/api". */
  constructor(
    private readonly addresses: { readonly baseUrl: string; readonly bffBaseUrl: string },
    private readonly header: { readonly data: Record<string, string> },
    private readonly session: ApiSession,
    private readonly notices: FailureNotices,
    private readonly device: { readonly network: string },
    private readonly clock: Pick<Clock, 'after'>,
    private readonly roads = { fetch: (url: URL, init: RequestInit) => fetch(url, init), upload: sendWithProgress },
  ) {}

  /** @param path behind the API's address, or a whole address. */
  get(path: string, options: { params?: FormFields } & ResultOptions = {}): Promise<ResultData> {
    return this.request(path, options)
  }

  /** Sends a form. */
  post(path: string, { params = {}, ...options }: { params?: FormFields } & ResultOptions = {}): Promise<ResultData> {
    return this.request(path, { ...options, method: 'POST', form: params })
  }

  /** Sends JSON; its failures are shown only when asked. */
  postJson(
    path: string,
    { params, ...options }: { params?: JsonObject; headers?: Readonly<Record<string, string>> } & ResultOptions = {},
  ): Promise<ResultData> {
    return this.request(path, { showError: false, ...options, method: 'POST', json: params })
  }

  request(path: string, options: RequestOptions & ResultOptions = {}): Promise<ResultData> {
    const work = async () => {
      const outgoing = await this.#prepare(path, options)
      const exchange = new Exchange(this.clock, options.signal)
      return this.#read(outgoing, exchange, await this.#fetch(outgoing, exchange, options.timeouts), options)
    }
    return isDeviceSignIn(path) ? this.notices.renewSession(work) : work()
  }

  async uploadFile(path: string, form: FormData, options: { showError?: boolean } = {}): Promise<ResultData> {
    const { connectMs, sendMs, receiveMs } = uploadTimeouts
    const outgoing = await this.#prepare(path, { method: 'POST', params: { fileType: 'file' } }, form)
    const exchange = new Exchange(this.clock)
    const { url, headers } = outgoing
    const upload = () =>
      this.roads.upload(url, {
        headers,
        body: form,
        signal: exchange.signal,
        onProgress: (sent, total) => {
          const percentage = ((sent / total) * 100).toFixed(2)
          logInfo(`uploadFile----- total: ${Math.floor(total / 1024)}KB  progress: ${percentage}%-------`)
          if (sent < total) exchange.allow(sendMs, 'sendTimeout')
          else exchange.allow(receiveMs, 'receiveTimeout')
        },
      })
    const answer = await this.#send(outgoing, exchange, { connectMs, receiveMs }, upload)
    return this.#read(outgoing, exchange, answer, options)
  }

  /**
   * Hands the file's bytes on as they come, for example to `(body) => files.write(path, body)`.
   *
   * @param onReceiveProgress gets the total as -1 where the server doesn't tell it.
   */
  async downloadFile(
    url: string,
    write: (body: ReadableStream<Uint8Array<ArrayBuffer>>) => Promise<void>,
    onReceiveProgress?: (received: number, total: number) => void,
  ): Promise<ResultData> {
    const outgoing = await this.#prepare(url, {})
    const exchange = new Exchange(this.clock)
    const answer = await this.#fetch(outgoing, exchange, downloadTimeouts)
    if (!answer.ok) return answer.error
    const { body, headers, status } = answer.value
    // Some servers, and the networks of hotels and trains, send a page in place of a file.
    if (status !== 200 || !body || headers.get('content-type')?.startsWith('text/html')) {
      await body?.cancel()
      return { code: -2, failureKind: 'badResponse', ...answerFacts(outgoing, answer.value) }
    }
    const total = Number(headers.get('content-length') ?? -1)
    let received = 0
    const count = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
      transform(piece, controller) {
        received += piece.length
        onReceiveProgress?.(received, received > total ? -1 : total) // the total of a compressed file is too small
        controller.enqueue(piece)
      },
    })
    try {
      await write(body.pipeThrough(count))
      return { code: 200, ...answerFacts(outgoing, answer.value) }
    } catch (exception) {
      logError(`downloadFile-----error:${exception}-------`)
      return { code: -2, failureKind: exchange.failureKind, ...answerFacts(outgoing, answer.value) }
    }
  }

  /** The bare answer, for callers that read its body as it comes. Only a status from 200 to 299 is a success. */
  async open(path: string, options: RequestOptions = {}): Promise<Outcome<Response, ResultData>> {
    const outgoing = await this.#prepare(path, options)
    return this.#fetch(outgoing, new Exchange(this.clock, options.signal), options.timeouts)
  }

  /** The browser itself leaves the connections of a network that is gone; requests that hang there run into their limit. */
  resetConnection() {
    logInfo('[HttpManager] HTTP连接已重置')
  }

  async #prepare(path: string, options: RequestOptions, files?: FormData): Promise<Outgoing> {
    const { method = 'GET', params = {}, form, json, skipTokenHeader } = options
    const url = this.#resolve(path, params)
    const text = form ? formText(form) : json && JSON.stringify(json)
    const headers = new Headers(options.headers)
    if (form) headers.set('Content-Type', 'application/x-www-form-urlencoded')
    if (json) headers.set('Content-Type', 'application/json')
    logRequest(method, url, options.headers, options.params, form ?? json)

    const outgoing = { method, url, headers, body: files ?? text }
    const { baseUrl, bffBaseUrl } = this.addresses
    // Files may lie anywhere; who they belong to is no business of their hosts.
    if (![baseUrl, bffBaseUrl].some((address) => new URL(address).origin === url.origin))
      return { ...outgoing, token: undefined }

    const token = skipTokenHeader ? undefined : (this.session.token ?? '')
    if (token !== undefined) {
      headers.set('token', token)
      const bearer = url.href.startsWith(bffBaseUrl) && (await this.session.bearer().catch(() => undefined))
      if (bearer) headers.set('Authorization', `Bearer ${bearer}`)
    }
    for (const [name, value] of Object.entries(this.header.data)) headers.set(name, value)
    const signed = files ? signedFields(files) : (text ?? '')
    headers.set('Signature', signature(url, headers, signed, settings.TAVRINO_SIGNING_SECRET))
    headers.delete('User-Agent') // the browser sets it, to the same text
    return { ...outgoing, token: isDeviceSignIn(path) ? undefined : token }
  }

  #resolve(path: string, params: FormFields): URL {
    const { baseUrl } = this.addresses
    const url = new URL(/^https?:/i.test(path) ? path : `${baseUrl.replace(/\/$/, '')}/${path.replace(/^\//, '')}`)
    url.search = [url.search.slice(1), formText(params)].filter(Boolean).join('&')
    return url
  }

  #fetch(outgoing: Outgoing, exchange: Exchange, timeouts = usualTimeouts) {
    const { url, method, headers, body } = outgoing
    return this.#send(outgoing, exchange, timeouts, () =>
      this.roads.fetch(url, { method, headers, body, signal: exchange.signal }),
    )
  }

  async #send(
    outgoing: Outgoing,
    exchange: Exchange,
    { connectMs, receiveMs }: Timeouts,
    start: () => Promise<Response>,
  ): Promise<Outcome<Response, ResultData>> {
    const isOffline = this.device.network === 'none'
    const offline = { code: -1, hasHttpResponse: false, failureKind: 'offlineBeforeRequest' } as const
    // The local backend answers without any network.
    if (isOffline && !isThisMachine(outgoing.url.hostname)) return refusal(offline)
    try {
      // A page can't see when the connection stands, so both limits run as one.
      const response = await exchange.step(connectMs + receiveMs, 'connectionTimeout', start())
      const answer = exchange.watch(response, receiveMs)
      if (answer.ok) return success(answer)
      logAnswer(outgoing.method, outgoing.url, answer, await answer.text())
      // Newer versions of HTTP have no status text.
      const message = answer.statusText || this.notices.userText(500)
      return refusal({ code: -2, message, failureKind: 'badResponse', ...answerFacts(outgoing, answer) })
    } catch (exception) {
      return refusal(isOffline ? offline : this.#lost(exchange, exception))
    }
  }

  #lost({ failureKind }: Exchange, exception: unknown): ResultData {
    logError(`http netFetch error:${failureKind} ${exception}`)
    return { code: -2, hasHttpResponse: false, failureKind }
  }

  async #read(
    outgoing: Outgoing,
    exchange: Exchange,
    answer: Outcome<Response, ResultData>,
    { showError = true, expectWrappedResponse = true }: ResultOptions,
  ): Promise<ResultData> {
    let result: ResultData
    try {
      result = answer.ok ? await this.#unwrap(outgoing, answer.value, expectWrappedResponse) : answer.error
    } catch (exception) {
      result = this.#lost(exchange, exception)
    }
    if (!result.failureKind) return result
    const message = result.message ?? this.notices.userText(result.code)
    this.notices.errorHandle(result.code, message, showError && result.failureKind !== 'cancel', outgoing.token)
    return { ...result, message }
  }

  async #unwrap(outgoing: Outgoing, response: Response, expectWrappedResponse: boolean): Promise<ResultData> {
    const text = await response.text()
    logAnswer(outgoing.method, outgoing.url, response, text)
    const facts = answerFacts(outgoing, response)
    const json = response.headers.get('content-type')?.includes('application/json') ? parse(text) : undefined
    const envelope = readResultData(json)
    if (envelope?.code === 200) return { ...envelope, ...facts }
    if (envelope) {
      // There the hosted backend's session ran out, not the learner's.
      const code = envelope.code === 401 && outgoing.url.pathname.startsWith('/bff/') ? 4001 : envelope.code
      return { code, message: envelope.message, failureKind: 'badResponse', ...facts }
    }
    if (json !== undefined && !expectWrappedResponse) return { code: 200, result: json, ...facts }
    const failureKind = text === '' ? 'badResponse' : 'unknown'
    // A page in place of an answer must not pass for a success.
    if (response.status === 200) return { code: -2, failureKind, ...facts }
    return { code: response.status, message: response.statusText, failureKind, ...facts }
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text) ?? undefined
  } catch {
    return undefined
  }
}

function answerFacts({ headers }: Outgoing, response: Response) {
  const names = ['x-request-id', 'x-trace-id', 'traceparent']
  const requestId = names.map((name) => response.headers.get(name)).find(Boolean) ?? headers.get('X-Request-ID')
  return { httpStatusCode: response.status, requestId: requestId ?? undefined, hasHttpResponse: true }
}
