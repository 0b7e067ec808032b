import { logHandle } from '#/base/log'
import { success } from '#/base/Outcome'
import { type Off, Store } from '#/base/Store'
import { DictionaryEntry } from './DictionaryEntry'
import type { WordRepository } from './WordRepository'

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  /** Without a `dictId` while nothing is known of the word; it stays so when nobody knows it. */
  readonly entry: DictionaryEntry
  /** Why it failed, for the learner; empty when there is no more to say. */
  readonly message: string
}

export type WordSource = Pick<WordRepository, 'getWordInfo' | 'requestWordInfo'>

/** A word that somebody reads about: as the phone explains it or else the server. */
export class WordDetails extends Store<State> {
  constructor(
    private readonly word: string,
    protected readonly repository: WordSource,
  ) {
    super({ status: 'loading', entry: new DictionaryEntry(word), message: '' })
  }

  /** Looks it up. Once the answer is called, nothing changes any more. */
  follow(): Off {
    const end = new AbortController()
    void this.load(end.signal)
    return () => end.abort()
  }

  /** @returns who knew it. */
  protected async load(signal: AbortSignal): Promise<'phone' | 'server' | undefined> {
    if (!this.state.entry.dictId) this.update({ status: 'loading' })
    try {
      const entry = await this.repository.getWordInfo(this.word, { isRequest: false })
      const answer = entry.dictId ? success(entry) : await this.repository.requestWordInfo(this.word)
      if (signal.aborted) return undefined
      if (answer.ok) this.update({ status: 'ready', entry: answer.value ?? entry })
      else this.update({ status: 'failed', message: answer.error.message })
      return entry.dictId ? 'phone' : answer.ok && answer.value ? 'server' : undefined
    } catch (exception) {
      logHandle(exception, `"${this.word}" can not be looked up`)
      if (!signal.aborted) this.update({ status: 'failed', message: '' })
      return undefined
    }
  }
}
