import type { GenericSchema } from 'valibot'
import type { Clock } from '#/base/Clock'
import type { JsonObject } from '#/base/json'
import { logError, logInfo } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Hosts } from '#/data/network/Hosts'
import { isPage } from '#/platform/isPage'
import { readRecord } from './ApiFailure'
import { type ApiRequests, changesSession, type Outgoing, type RequestContent } from './ApiRequests'
import { countBytes } from './countBytes'
import { Exchange } from './Exchange'
import type { FailureNotices } from './FailureNotices'
import type { FormFields } from './formText'
import { isThisMachine } from './isThisMachine'
import type { ResultData } from './ResultData'
import { answerFacts, readAnswer } from './readAnswer'
import { logAnswer } from './requestLog'
import { sendWithProgress } from './sendWithProgress'

export interface Timeouts {
  /** For a connection to the server. */
  readonly connectMs: number
  /** For the answer to begin, and for each further piece of it. */
  readonly receiveMs: number
}

export interface RequestOptions extends RequestContent {
  readonly timeouts?: Timeouts
  readonly signal?: AbortSignal
}

export interface ResultOptions {
  /** Tells the learner why it failed. */
  readonly showError?: boolean
  /** False also takes JSON without the API's envelope, as the result. */
  readonly expectWrappedResponse?: boolean
}

const usualTimeouts: Timeouts = { connectMs: 10_000, receiveMs: 30_000 }
const uploadTimeouts = { connectMs: 30_000, sendMs: 300_000, receiveMs: 60_000 }
const downloadTimeouts: Timeouts = { connectMs: 30_000, receiveMs: 300_000 }

/** The app's one client of the API. Nothing of it fails because of the network or the server: see `ResultData`. */
export class HttpManager {
  constructor(
    private readonly requests: ApiRequests,
    private readonly notices: FailureNotices,
    private readonly device: { readonly network: string },
    private readonly clock: Pick<Clock, 'after'>,
    private readonly hosts: Pick<Hosts, 'of'>,
    private readonly roads = { fetch: (url: URL, init: RequestInit) => fetch(url, init), upload: sendWithProgress },
  ) {}

  /**
   * The road from a call to a typed record: `const user = await http.ask('/v2/user/info', userSchema)`.
   *
   * @param path behind the API's address, or a whole address.
   */
  async ask<Schema extends GenericSchema>(path: string, schema: Schema, options?: RequestOptions & ResultOptions) {
    return readRecord(await this.request(path, options), schema)
  }

  /** The bare answer, as the methods below give it. */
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

  async request(path: string, options: RequestOptions & ResultOptions = {}): Promise<ResultData> {
    const work = async () => {
      const outgoing = await this.requests.prepare(path, options)
      const exchange = this.#exchange(outgoing, options.signal)
      const answer = await this.#fetch(outgoing, exchange, options.timeouts)
      return { token: outgoing.token, result: await this.#read(outgoing, exchange, answer, options) }
    }
    return changesSession(path) ? (await this.notices.renewSession(work)).result : this.#signedIn(work)
  }

  /** What left before a new device had its account goes once more. */
  async #signedIn(work: () => Promise<{ token: string | undefined; result: ResultData }>): Promise<ResultData> {
    const { token, result } = await work()
    const isTooEarly = result.code === 401 && token === ''
    return isTooEarly && (await this.notices.signIn()) ? (await work()).result : result
  }

  async uploadFile<Schema extends GenericSchema>(
    path: string,
    schema: Schema,
    form: FormData,
    options: { showError?: boolean; signal?: AbortSignal } = {},
  ) {
    const { connectMs, sendMs, receiveMs } = uploadTimeouts
    const work = async () => {
      const outgoing = await this.requests.prepare(path, { method: 'POST', params: { fileType: 'file' } }, form)
      const exchange = this.#exchange(outgoing, options.signal)
      const { url, headers } = outgoing
      const upload = () =>
        this.roads.upload(url, {
          headers,
          body: form,
          signal: exchange.signal,
          onProgress: (sent, total) => {
            this.hosts.of(url).heard() // somebody takes it
            const percentage = ((sent / total) * 100).toFixed(2)
            logInfo(`uploadFile----- total: ${Math.floor(total / 1024)}KB  progress: ${percentage}%-------`)
            if (sent < total) exchange.allow(sendMs, 'sendTimeout')
            else exchange.allow(receiveMs, 'receiveTimeout')
          },
        })
      const answer = await this.#send(outgoing, exchange, { connectMs, receiveMs }, upload)
      return { token: outgoing.token, result: await this.#read(outgoing, exchange, answer, options) }
    }
    return readRecord(await this.#signedIn(work), schema)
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
    const outgoing = await this.requests.prepare(url, {})
    const exchange = this.#exchange(outgoing)
    const answer = await this.#fetch(outgoing, exchange, downloadTimeouts)
    if (!answer.ok) return answer.error
    const { body, headers, status } = answer.value
    if (status !== 200 || !body || isPage(answer.value)) {
      await body?.cancel()
      return { code: -2, failureKind: 'badResponse', ...answerFacts(outgoing, answer.value) }
    }
    const total = Number(headers.get('content-length') ?? -1)
    const count = countBytes((received) => {
      onReceiveProgress?.(received, received > total ? -1 : total) // the total of a compressed file is too small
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
    const outgoing = await this.requests.prepare(path, options)
    return this.#fetch(outgoing, this.#exchange(outgoing, options.signal), options.timeouts)
  }

  #exchange({ url }: Outgoing, signal?: AbortSignal) {
    return new Exchange(this.clock, signal, this.hosts.of(url))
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
    if (isOffline && !isThisMachine(outgoing.url)) return refusal(offline)
    if (await this.hosts.of(outgoing.url).isSilent()) return refusal({ ...offline, code: -2 })
    try {
      // A page can't see when the connection stands, so both limits run as one.
      const response = await exchange.step(connectMs + receiveMs, 'connectionTimeout', start())
      const answer = exchange.watch(response, receiveMs)
      if (answer.ok) return success(answer)
      logAnswer(outgoing.method, outgoing.url, answer, await answer.text())
      const message = this.notices.userText(500) // the status text is in English, if there is any
      return refusal({ code: -2, message, failureKind: 'badResponse', ...answerFacts(outgoing, answer) })
    } catch (exception) {
      const failure = this.#lost(exchange, exception)
      if (!isOffline && failure.failureKind === 'connectionError') this.hosts.of(outgoing.url).missed()
      return refusal(isOffline && failure.failureKind === 'connectionError' ? offline : failure)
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
      if (answer.ok) {
        const text = await answer.value.text()
        logAnswer(outgoing.method, outgoing.url, answer.value, text)
        result = readAnswer(outgoing, answer.value, text, expectWrappedResponse)
      } else result = answer.error
    } catch (exception) {
      result = this.#lost(exchange, exception)
    }
    if (!result.failureKind) return result
    const message = result.message ?? this.notices.userText(result.code)
    this.notices.errorHandle(result.code, message, showError && result.failureKind !== 'cancel', outgoing.token)
    return { ...result, message }
  }
}
