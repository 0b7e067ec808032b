import { array, type GenericSchema, type InferOutput, string, unknown } from 'valibot'
import type { Clock } from '#/base/Clock'
import { parseJson } from '#/base/json'
import { read, record, wholeNumber } from '#/base/schema'
import { aborted } from '#/base/timing/aborted'
import { Exchange } from '#/data/http/Exchange'
import type { sendWithProgress } from '#/data/http/sendWithProgress'
import type { Hosts } from '#/data/network/Hosts'
import type { UploadCredentialResult } from './FileUploads'

export type UploadCredential = NonNullable<UploadCredentialResult['credential']>

/** Another attempt would end the same way. */
export class UploadRefused extends Error {}

interface App {
  readonly clock: Pick<Clock, 'after' | 'wait'>
  readonly hosts: Pick<Hosts, 'of'>
  readonly send: typeof sendWithProgress
}

interface Sending {
  readonly body?: Blob
  readonly onProgress?: (sentBytes: number) => void
  readonly signal?: AbortSignal
}

const storedSchema = record({ publicUrl: string() })
/** The parts that have arrived before, numbered from 1. */
const startedSchema = record({ uploadId: string(), parts: array(wholeNumber) })

/** The leave has run out, a part got lost, or the storage is busy: another attempt may do. */
const passing = [401, 403, 408, 409, 429]
const attempts = 3
const pauseMs = 2000
/** Without a byte on its way for so long, a connection is dead. */
const silenceMs = 30_000

/** Takes one file into the object storage, whole or in parts. */
export class UploadGateway {
  constructor(
    private readonly address: string,
    private readonly credential: UploadCredential,
    private readonly app: App,
  ) {}

  async upload(sending: Sending): Promise<string> {
    return (await this.#post('upload', storedSchema, sending)).publicUrl
  }

  start(chunkSize: number, signal?: AbortSignal) {
    return this.#post(`init?chunkSize=${chunkSize}`, startedSchema, { signal })
  }

  async sendPart(uploadId: string, number: number, sending: Sending) {
    await this.#post(`part?uploadId=${encodeURIComponent(uploadId)}&partNumber=${number}`, unknown(), sending)
  }

  async complete(uploadId: string, count: number, signal?: AbortSignal): Promise<string> {
    const path = `complete?uploadId=${encodeURIComponent(uploadId)}&partCount=${count}`
    return (await this.#post(path, storedSchema, { signal })).publicUrl
  }

  /** Throws away what has arrived. */
  async abort(uploadId: string) {
    await this.#post(`abort?uploadId=${encodeURIComponent(uploadId)}`, unknown(), {})
  }

  /** Tries again a few times before it gives up. */
  async #post<Schema extends GenericSchema>(
    path: string,
    schema: Schema,
    { body = new Blob(), onProgress = () => {}, signal }: Sending,
  ): Promise<InferOutput<Schema>> {
    const { clock, hosts, send } = this.app
    const { key, token, expires } = this.credential
    const url = new URL(`${this.address.replace(/\/$/, '')}/${path}`)
    const headers = new Headers({ 'x-upload-key': key, 'x-upload-token': token, 'x-upload-expires': String(expires) })
    const host = hosts.of(url)
    for (let attempt = 1; ; attempt++) {
      const exchange = new Exchange(clock, signal, host)
      const follow = (sent: number) => {
        host.heard() // somebody takes it
        exchange.allow(silenceMs, 'sendTimeout')
        onProgress(sent)
      }
      try {
        if (await host.isSilent()) throw new Error(`${url.host} does not answer`)
        const request = send(url, { headers, body, signal: exchange.signal, onProgress: follow })
        const response = await exchange.step(silenceMs, 'connectionTimeout', request)
        const isRefused = response.status >= 400 && response.status < 500 && !passing.includes(response.status)
        if (isRefused) throw new UploadRefused(`The storage says ${response.status}`)
        const answer = read(schema, parseJson(await response.text()))
        if (response.ok && answer.ok) return answer.value
        throw new Error(`The storage says ${response.status}`)
      } catch (exception) {
        if (exception instanceof UploadRefused || signal?.aborted || attempt === attempts) throw exception
        onProgress(0) // it has to leave once more
        const pause = clock.wait(pauseMs * attempt)
        await (signal ? Promise.race([pause, aborted(signal)]) : pause)
        signal?.throwIfAborted()
      }
    }
  }
}
