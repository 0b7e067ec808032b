import { createHash, randomUUID } from 'node:crypto'
import { existsSync, mkdirSync } from 'node:fs'
import { rename, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { keepNewest } from '../files/keepNewest'
import { Thread } from '../Thread'
import { Turns } from '../Turns'
import type { Narration, tools } from './narrate'
import type { Job } from './worker'

export type Wish = Omit<Job, 'writable'>

/** A very long article beside some others. */
const longestNarrationMs = 3_600_000

/** Some hundred thousand words, or four days of speech. What was said before is said again when somebody wants it. */
const mostKeptBytes = 2e9
const tidiedBytes = 1e8

/** Speaks in a thread of its own, since a sentence takes a tenth of a second, and keeps what was said. */
export class Speech {
  #worker: Worker | undefined
  /** Two at a time for each, since a word that is tapped doesn't wait for the end of a text. */
  readonly #turns = new Turns({ most: 4, mostOfOne: 2, mostWaiting: 50 })
  /** Reads articles, a sentence of each in turn, while single words are spoken beside it. */
  readonly #narrator = new Thread<typeof tools>(new URL('./narrate.ts', import.meta.url), longestNarrationMs, {
    atOnce: 12,
  })
  /** Of the thread. */
  #life = new AbortController()

  /** How much may be kept until the oldest goes again. */
  #room = 0

  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  /** Says something to nobody: the first words take several times as long as all others. */
  wake() {
    this.#speak({ text: 'Good morning.', voice: 'American woman', rate: 1 })
      .pipeTo(new WritableStream())
      .catch(() => {}) // who wants to hear something is told
  }

  /** The name of the file with this speech, if it was made before. */
  find(wish: Wish): string | undefined {
    const name = nameOf(wish)
    return existsSync(join(this.folder, name)) ? name : undefined
  }

  /** The name of the file with this speech. */
  async create(wish: Wish): Promise<string> {
    const name = nameOf(wish)
    if (!this.find(wish)) await this.#keep(name, this.#speak(wish))
    return name
  }

  /** The speech as it is made; its file is there after its end. */
  stream(wish: Wish): ReadableStream<Uint8Array> {
    const [heard, kept] = this.#speak(wish).tee()
    this.#keep(nameOf(wish), kept).catch((error) => console.warn(`Speech that isn't kept: ${error}`))
    return heard
  }

  /** A whole text with the times of its words: see `narrate`. */
  narrate(
    sentences: readonly (readonly string[])[],
    voice: Wish['voice'],
    marks?: readonly { readonly start: number }[],
  ): Promise<Narration> {
    return this.#narrator.work((tools) =>
      tools.narrate(
        sentences,
        voice,
        marks?.map(({ start }) => start),
      ),
    )
  }

  async close() {
    this.#life.abort()
    await this.#narrator.close()
    await this.#worker?.terminate()
  }

  #speak(wish: Wish): ReadableStream<Uint8Array> {
    const heard = new TransformStream<Uint8Array, Uint8Array>()
    const speaking = this.#turns.take(async () => {
      const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>()
      this.#worker ??= this.#start()
      this.#worker.postMessage({ ...wish, writable } satisfies Job, [writable])
      await readable.pipeTo(heard.writable, this.#life)
    })
    speaking.catch((error) => heard.writable.abort(error)).catch(() => {}) // whoever listens is told
    return heard.readable
  }

  #start(): Worker {
    const worker = new Worker(new URL('./worker.mjs', import.meta.url))
    worker.on('error', (error) => {
      console.error('The speech has ended:', error)
      this.#worker = undefined // the next one starts anew
      this.#life.abort(error)
      this.#life = new AbortController()
    })
    worker.unref()
    return worker
  }

  async #keep(name: string, speech: ReadableStream<Uint8Array>) {
    const file = join(this.folder, name)
    const fresh = `${file}.${randomUUID()}`
    try {
      await writeFile(fresh, speech)
      this.#room -= (await stat(fresh)).size
      await rename(fresh, file)
    } catch (error) {
      await rm(fresh, { force: true })
      throw error
    }
    if (this.#room > 0) return
    this.#room = tidiedBytes
    await keepNewest(this.folder, mostKeptBytes)
  }
}

/** Of the file with this speech. */
export const nameOf = ({ text, voice, rate }: Wish): string =>
  `${createHash('sha256')
    .update(JSON.stringify([text, voice, rate]))
    .digest('hex')}.mp3`
