import type { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { PagePollingHelper } from '#/base/timing/PagePollingHelper'
import { WordDetails, type WordSource } from '#/model/words/WordDetails'
import type { WordHistoryProvider } from '#/model/words/WordHistoryProvider'

/** The word of a page: the history remembers it, and while the page is open the server completes it. */
export class WordPageDetails extends WordDetails {
  constructor(
    word: string,
    repository: WordSource,
    private readonly history: Pick<WordHistoryProvider, 'addItem' | 'refreshItems'>,
    private readonly clock: Clock,
  ) {
    super(word, repository)
  }

  protected override async load(signal: AbortSignal) {
    const source = await super.load(signal)
    if (!source) return undefined
    void this.history.addItem(this.state.entry.toShowWord())
    if (this.state.entry.isTranslating()) this.#awaitTranslation(signal)
    else if (source === 'phone') void this.#refresh(signal)
    return source
  }

  /** The server translates new words when somebody asks for them, which takes a while. */
  #awaitTranslation(signal: AbortSignal) {
    const check = async () => {
      await this.#refresh(signal)
      return !this.state.entry.isTranslating()
    }
    const polling = new PagePollingHelper(this.clock, check, () => {})
    signal.addEventListener('abort', () => polling.stop())
    polling.start()
  }

  /** Silent when it fails: the learner has something to read already. */
  async #refresh(signal: AbortSignal) {
    const { entry } = this.state
    const updateTime = entry.isTranslating('definition') ? null : entry.translateUpdateTime
    try {
      const answer = await this.repository.requestWordInfo(entry.word, { updateTime })
      if (signal.aborted || !answer.ok || !answer.value) return
      this.update({ entry: answer.value })
      await this.history.refreshItems({ word: answer.value.word })
    } catch (exception) {
      logHandle(exception, `"${entry.word}" can not be brought up to date`)
    }
  }
}
