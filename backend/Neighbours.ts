import { randomUUID } from 'node:crypto'
import type { ApiDatabase } from './ApiDatabase'
import { inBatches } from './inBatches'

type News = readonly [subject: string, content: unknown]

const channel = 'neighbours'
/** Postgres takes no more than 8000 at once. */
const mostLetters = 7900

/** The other API servers on the same database. They hear what one tells, in the order in which it does. */
export class Neighbours {
  readonly #id = randomUUID()
  readonly #listeners = new Map<string, (content: never) => void>()
  readonly #tell = inBatches<News>((news) => this.#send(news))
  /** What has come of a long text, by the server that tells it. */
  readonly #parts = new Map<string, string>()
  #retry: NodeJS.Timeout | undefined
  #hasListened = false

  /** @param onGap hears that something may have been missed, since the database was away. */
  constructor(
    private readonly db: ApiDatabase,
    private readonly onGap: () => void = () => {},
  ) {}

  /** Listens, and never stops by itself. */
  async open(): Promise<void> {
    if (this.db.isOwn) return
    try {
      await this.db.listen(channel, {
        hear: (text) => this.#hear(text),
        begin: () => {
          if (this.#hasListened) this.onGap()
          this.#hasListened = true
        },
      })
    } catch (error) {
      console.warn('The other servers aren’t heard:', error)
      this.#retry = setTimeout(() => this.open(), 1000).unref()
    }
  }

  /** There is one listener for each subject. */
  hear<Content>(subject: string, listener: (content: Content) => void) {
    this.#listeners.set(subject, listener)
  }

  /** The content travels as JSON. */
  tell(subject: string, content: unknown) {
    if (!this.db.isOwn) this.#tell([subject, content])
  }

  close() {
    clearTimeout(this.#retry)
  }

  /** In parts that arrive one right after the other. In Base64, a letter is a byte. */
  #send(news: readonly News[]) {
    const text = Buffer.from(JSON.stringify(news)).toString('base64')
    const count = Math.ceil(text.length / mostLetters)
    return this.db.notify(
      channel,
      Array.from({ length: count }, (_, index) => {
        const part = text.slice(index * mostLetters, (index + 1) * mostLetters)
        return [this.#id, index, count, part].join(' ')
      }),
    )
  }

  #hear(text: string) {
    const [from = '', index, count, part] = text.split(' ')
    if (from === this.#id) return
    const known = (index === '0' ? '' : (this.#parts.get(from) ?? '')) + part
    this.#parts.set(from, known)
    if (Number(index) + 1 < Number(count)) return
    this.#parts.delete(from)
    const news: readonly News[] = JSON.parse(Buffer.from(known, 'base64').toString())
    for (const [subject, content] of news) this.#listeners.get(subject)?.(content as never)
  }
}
