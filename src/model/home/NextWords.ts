import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { Databases } from '#/data/databases/Databases'
import { GlossaryWordLearningProvider } from '#/model/learning/GlossaryWordLearningProvider'
import { DictMode } from '#/model/profile/DictMode'
import { WordRepository } from '#/model/words/WordRepository'
import { Device } from '#/platform/Device'

/** What is next today, with what the dictionary says of it. */
export interface NextWord {
  readonly word: string
  readonly description: string | undefined
}

interface State {
  readonly next: readonly NextWord[]
  readonly isRefreshing: boolean
}

/** As many as home has room for. */
const count = 5

/** The words that the learner is asked next, as home shows them. They are chosen anew with each day. */
export class NextWords extends Store<State> {
  static make = ({ get }: Services) =>
    new NextWords(
      get(GlossaryWordLearningProvider),
      get(WordRepository),
      get(DictMode),
      get(Databases),
      get(Device),
      get(Clock),
    )

  #turn = 0
  #shown = ''
  #day: string

  constructor(
    private readonly learning: Pick<
      GlossaryWordLearningProvider,
      'subscribe' | 'orderedPendingTasks' | 'refreshData' | 'state'
    >,
    private readonly dictionary: Pick<WordRepository, 'getWords'>,
    private readonly language: Pick<DictMode, 'subscribe' | 'dbLanguage'>,
    private readonly databases: Pick<Databases, 'subscribe' | 'state'>,
    private readonly device: Pick<Device, 'onState'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    super({ next: [], isRefreshing: false })
    this.#day = this.#today
  }

  /** Asks the backend, too. False when there is nothing to show after it. */
  async refresh(): Promise<boolean> {
    this.#day = this.#today
    this.update({ isRefreshing: true })
    await this.learning.refreshData({ forceRemote: true })
    this.update({ isRefreshing: false })
    return this.learning.state.status === 'ready'
  }

  protected override watched(): Off {
    const follow = () => void this.#follow()
    const offs = [
      this.learning.subscribe(follow),
      this.language.subscribe(follow),
      // The learner has taken them over from another tab.
      this.databases.subscribe(() => {
        if (this.databases.state.status === 'ready' && this.learning.state.status === 'failed') void this.refresh()
      }),
      this.device.onState((state) => state === 'resumed' && this.#day !== this.#today && void this.refresh()),
    ]
    follow()
    return () => {
      for (const off of offs) off()
    }
  }

  get #today() {
    return new Date(this.clock.now()).toDateString()
  }

  async #follow() {
    const words = this.learning.orderedPendingTasks.slice(0, count).map(({ word }) => word)
    const shown = [this.language.dbLanguage, ...words].join()
    if (shown === this.#shown) return
    this.#shown = shown
    const turn = ++this.#turn
    const found = await this.dictionary.getWords(words).catch((exception) => {
      logHandle(exception, "Today's words have no definitions")
      return []
    })
    if (turn === this.#turn)
      this.update({ next: words.map((word, index) => ({ word, description: found[index]?.description ?? undefined })) })
  }
}
