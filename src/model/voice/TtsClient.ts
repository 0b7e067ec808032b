import { literal, string, union } from 'valibot'
import { Clock } from '#/base/Clock'
import { log, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { record } from '#/base/schema'
import { FileFetcher } from '#/data/downloads/FileFetcher'
import { HttpManager } from '#/data/http/HttpManager'
import { AppConfig } from '#/model/config/AppConfig'
import { type ByteStream, Files } from '#/platform/Files'
import type { Voice } from './Voice'

/** The server has the speech already, or says where it can be heard while it's made. */
const prepareSchema = union([
  record({ mode: literal('cache'), audioUrl: string() }),
  record({ mode: literal('stream'), streamUrl: string() }),
])

/** A sound on its way to the phone. */
export interface Arrival {
  /** The sound itself, where it can be heard before its end has come. */
  readonly data?: ByteStream
  /** Settles when it has ended: whether the phone has it now. */
  readonly isKept: Promise<boolean>
}

/** Where a network brings nothing, the phone's own voice must not wait longer to say a word. */
const createTimeouts = { connectMs: 5000, receiveMs: 5000 }

/** Long texts take their time. */
const streamTimeouts = { connectMs: 30_000, receiveMs: 300_000 }

/** Enough to tell sound from an excuse, and to begin with. */
const firstBytes = 4096

/** How long a refusal holds for the whole language. It may have been meant for that text, or that moment. */
const refusalMs = 60_000

/** What the server speaks. */
export class TtsClient {
  static make = ({ get }: Services) =>
    new TtsClient(get(HttpManager), get(FileFetcher), get(Files), get(AppConfig), get(Clock))

  /** Languages that the server has just refused to speak: the device's own voice needn't wait for that with each text. */
  readonly #refused = new Set<string>()

  constructor(
    private readonly http: Pick<HttpManager, 'ask' | 'open'>,
    private readonly fetcher: Pick<FileFetcher, 'downloadFile'>,
    private readonly files: Pick<Files, 'write'>,
    private readonly config: { readonly baseUrl: string; readonly serverConfig: { readonly audioUrl: string } },
    private readonly clock: Pick<Clock, 'after'>,
  ) {}

  /** Fetches a file, by its address or its path on the server of the recordings. False when it can't be had. */
  async download(address: string, cacheFilePath: string): Promise<boolean> {
    const host = this.config.serverConfig.audioUrl.replace(/\/+$/, '')
    const url = /^https?:\/\//.test(address) ? address : `${host}/${address.replace(/^\/+/, '')}`
    return (await this.fetcher.downloadFile(url, { cacheFilePath })) !== undefined
  }

  /** Has the server speak the whole text, and fetches the file. */
  async createAudio(voice: Voice, path: string): Promise<boolean> {
    const { requestText: text = voice.content, language, gender } = voice
    if (this.#refused.has(language)) return false
    const form = { text, language, gender }
    const timeouts = voice.routePolicy === 'stream' ? undefined : createTimeouts
    const options = { method: 'POST', form, showError: false, timeouts } as const
    const name = await this.http.ask('/v2/tts/create', string(), options)
    // A single English text may be refused as well.
    if (!name.ok && name.error.kind === 'refused' && !language.startsWith('en')) {
      this.#refused.add(language)
      this.clock.after(refusalMs, () => this.#refused.delete(language))
    }
    const isThere = name.ok && name.value !== '' && (await this.download(name.value, path))
    if (isThere) log(`createAudio SUCCESS... cacheFilePath:${path}`)
    else logWarning(`createAudio FAILURE: statusCode:${name.ok ? 200 : name.error.code}`)
    return isThere
  }

  /** Has the server speak and hands the speech on as it comes. Where that can't be, the file is made as usual. */
  async stream(voice: Voice, path: string): Promise<Arrival> {
    return (await this.#prepare(voice, path)) ?? { isKept: this.createAudio(voice, path) }
  }

  async #prepare(voice: Voice, path: string): Promise<Arrival | undefined> {
    const { requestText: text = voice.content, language, gender } = voice
    if (this.#refused.has(language)) return undefined
    const form = { text, gender, language, rate: '1.0' } // the player sets the speed, so one file serves for all
    const options = { method: 'POST', form, showError: false, expectWrappedResponse: false } as const
    const answer = await this.http.ask('/v1/tts/stream/prepare', prepareSchema, options)
    if (!answer.ok) return refused('prepare_failed')
    if (answer.value.mode === 'cache') {
      const isThere = answer.value.audioUrl !== '' && (await this.download(answer.value.audioUrl, path))
      return isThere ? { isKept: Promise.resolve(true) } : undefined
    }
    const { streamUrl } = answer.value
    return /^(https?:\/)?\//.test(streamUrl) ? this.#open(streamUrl, path) : refused('empty_stream_url')
  }

  async #open(streamUrl: string, path: string): Promise<Arrival | undefined> {
    const { pathname } = new URL(this.config.baseUrl)
    // The client puts the API's own path in front.
    const address = streamUrl.startsWith(`${pathname}/`) ? streamUrl.slice(pathname.length) : streamUrl
    const answer = await this.http.open(address, { skipTokenHeader: true, timeouts: streamTimeouts })
    if (!answer.ok) return refused(`stream_get_failed httpStatus=${answer.error.httpStatusCode ?? 'unknown'}`)
    const { body, headers } = answer.value
    if (!headers.get('content-type')?.toLowerCase().startsWith('audio/')) {
      await body?.cancel()
      return refused(`non_audio_content_type contentType=${headers.get('content-type') ?? 'none'}`)
    }
    const speech = body ? await begin(body).catch(() => 'sniff_read_error') : 'empty_body'
    if (typeof speech === 'string') return refused(speech)
    const [data, copy] = speech.tee()
    const isKept = this.files.write(path, copy).then(
      () => true,
      (exception) => {
        logWarning('tts_stream_tee_cache_warning', { exception })
        return false
      },
    )
    return { data, isKept }
  }
}

function refused(reason: string) {
  logWarning(`tts_stream_prepare_failure reason=${reason}`)
  return undefined
}

/** The same stream as soon as there is enough of it to begin with, or why it can't be heard. */
async function begin(body: ByteStream): Promise<ByteStream | string> {
  const reader = body.getReader()
  const pieces: Uint8Array<ArrayBuffer>[] = []
  for (let size = 0; size < firstBytes; ) {
    const { done, value } = await reader.read()
    if (done) break
    pieces.push(value)
    size += value.length
  }
  // A server may send the first bytes one by one.
  if (!isMp3(new Uint8Array(await new Blob(pieces).slice(0, 3).arrayBuffer()))) {
    await reader.cancel()
    return pieces.length > 0 ? 'non_audio_content_type' : 'empty_body'
  }
  return new ReadableStream({
    start(controller) {
      for (const piece of pieces) controller.enqueue(piece)
    },
    async pull(controller) {
      const { done, value } = await reader.read()
      if (done) controller.close()
      else controller.enqueue(value)
    },
    cancel: (reason) => reader.cancel(reason),
  })
}

/** Some servers send an excuse in JSON and call it sound. */
function isMp3([first, second = 0, third]: Iterable<number>): boolean {
  const isTagged = first === 0x49 && second === 0x44 && third === 0x33 // "ID3"
  return isTagged || (first === 0xff && [0xfb, 0xf3, 0xf2].includes(second))
}
