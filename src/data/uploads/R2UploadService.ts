import { array, type GenericSchema, type InferOutput, string, unknown } from 'valibot'
import type { Clock } from '#/base/Clock'
import { sha256OfFile } from '#/base/digests'
import { parseJson } from '#/base/json'
import { logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { read, record, wholeNumber } from '#/base/schema'
import { Exchange } from '#/data/http/Exchange'
import { sendWithProgress } from '#/data/http/sendWithProgress'
import type { FileUploads, UploadCredentialResult } from '#/data/uploads/FileUploads'

/** "unreached": the same upload may succeed later, and goes on where it stopped. */
export type UploadFailure = 'unreached' | 'refused'

export interface UploadOptions {
  readonly type: string
  /** Of each part, in bytes; the server's choice without it. */
  readonly chunkSize?: number
  /** How many parts are on their way at once. */
  readonly concurrentChunks?: number
  readonly onProgress?: (sentBytes: number, totalBytes: number) => void
  readonly signal?: AbortSignal
}

interface Config {
  readonly uploadBaseUrl: string
  readonly serverConfig: { readonly chunkUploadThreshold: number; readonly chunkSize: number }
}

type Credential = NonNullable<UploadCredentialResult['credential']>

class Refused extends Error {}

const storedSchema = record({ publicUrl: string() })
/** The parts that have arrived before, numbered from 1. */
const startedSchema = record({ uploadId: string(), parts: array(wholeNumber) })

/** The leave has run out, a part got lost, or the storage is busy: another attempt may do. */
const passing = [401, 403, 408, 409, 429]
const attempts = 3
const pauseMs = 2000
/** Without a byte on its way for so long, a connection is dead. */
const silenceMs = 30_000

/**
 * Puts files into the object storage, large ones in parts: what has arrived before a tunnel or a restart isn't sent again, and
 * a file that lies there already isn't sent at all.
 */
export class R2UploadService {
  constructor(
    private readonly uploads: Pick<FileUploads, 'getUploadCredential'>,
    private readonly config: Config,
    private readonly clock: Clock,
    private readonly send = sendWithProgress,
  ) {}

  /** Answers with the address of the stored file. */
  async uploadFile(file: File, options: UploadOptions): Promise<Outcome<string, UploadFailure>> {
    const ending = /\.([^.]+)$/.exec(file.name)?.[1]?.toLowerCase() ?? ''
    const hash = await sha256OfFile(file)
    const leave = await this.uploads.getUploadCredential(ending, hash, options.type, { showError: false })
    if (!leave.ok) return refusal(leave.error.kind === 'unreached' ? 'unreached' : 'refused')
    const { exists, publicUrl, credential } = leave.value
    if (exists && publicUrl) return success(publicUrl)
    if (!credential) return refusal('refused')
    try {
      const { chunkUploadThreshold, chunkSize } = this.config.serverConfig
      const isWhole = options.chunkSize === undefined && file.size < chunkUploadThreshold
      const { publicUrl } = isWhole
        ? await this.#post(credential, 'upload', file, storedSchema, options.onProgress, options.signal)
        : await this.#sendParts(file, credential, { chunkSize, ...options })
      return success(publicUrl)
    } catch (exception) {
      logHandle(exception, '上传失败')
      return refusal(exception instanceof Refused ? 'refused' : 'unreached')
    }
  }

  async #sendParts(file: File, credential: Credential, options: UploadOptions & { readonly chunkSize: number }) {
    const { chunkSize, concurrentChunks = 1, onProgress, signal } = options
    const start = `init?chunkSize=${chunkSize}`
    const { uploadId, parts } = await this.#post(credential, start, new Blob(), startedSchema, undefined, signal)
    const count = Math.ceil(file.size / chunkSize)
    const sent = new Map(parts.map((number) => [number, this.#cut(file, number, chunkSize).size]))
    const tell = () =>
      onProgress?.(
        [...sent.values()].reduce((sum, size) => sum + size, 0),
        file.size,
      )
    const left = Array.from({ length: count }, (_, index) => index + 1).filter((number) => !sent.has(number))
    // The first part that fails ends the others: the next attempt goes on with what has arrived.
    const life = new AbortController()
    const ended = signal ? AbortSignal.any([life.signal, signal]) : life.signal
    const sendNext = async () => {
      for (let number = left.shift(); number !== undefined; number = left.shift()) {
        const part = number
        const path = `part?uploadId=${encodeURIComponent(uploadId)}&partNumber=${part}`
        const follow = (bytes: number) => {
          sent.set(part, bytes)
          tell()
        }
        await this.#post(credential, path, this.#cut(file, part, chunkSize), unknown(), follow, ended)
      }
    }
    try {
      await Promise.all(Array.from({ length: concurrentChunks }, sendNext))
    } finally {
      life.abort()
    }
    const end = `complete?uploadId=${encodeURIComponent(uploadId)}&partCount=${count}`
    return this.#post(credential, end, new Blob(), storedSchema, undefined, signal)
  }

  #cut(file: File, number: number, size: number): Blob {
    return file.slice((number - 1) * size, number * size)
  }

  /** Tries again a few times before it gives up. */
  async #post<Schema extends GenericSchema>(
    credential: Credential,
    path: string,
    body: Blob,
    schema: Schema,
    onProgress: UploadOptions['onProgress'] = () => {},
    signal?: AbortSignal,
  ): Promise<InferOutput<Schema>> {
    const { workerUrl, key, token, expires } = credential
    const url = new URL(`${(workerUrl ?? this.config.uploadBaseUrl).replace(/\/$/, '')}/${path}`)
    const headers = new Headers({ 'x-upload-key': key, 'x-upload-token': token, 'x-upload-expires': String(expires) })
    for (let attempt = 1; ; attempt++) {
      const exchange = new Exchange(this.clock, signal)
      const follow = (sent: number, total: number) => {
        exchange.allow(silenceMs, 'sendTimeout')
        onProgress(sent, total)
      }
      try {
        const request = this.send(url, { headers, body, signal: exchange.signal, onProgress: follow })
        const response = await exchange.step(silenceMs, 'connectionTimeout', request)
        const isRefused = response.status >= 400 && response.status < 500 && !passing.includes(response.status)
        if (isRefused) throw new Refused(`The storage says ${response.status}`)
        const answer = read(schema, parseJson(await response.text()))
        if (response.ok && answer.ok) return answer.value
        throw new Error(`The storage says ${response.status}`)
      } catch (exception) {
        if (exception instanceof Refused || signal?.aborted || attempt === attempts) throw exception
        await this.clock.wait(pauseMs * attempt)
      }
    }
  }
}
