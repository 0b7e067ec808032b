import { boolean, type InferOutput, nullish, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { list, maybe, read, record, wholeNumber } from '#/base/schema'
import { LearningDay } from '#/model/learning/LearningDay'
import { DictMode } from '#/model/profile/DictMode'
import { Learner } from '#/model/session/Learner'
import { WordRepository } from '#/model/words/WordRepository'
import { Preferences } from '#/platform/Preferences'

/** The learner's day with a word book at a glance. */
export type Today = InferOutput<typeof todaySchema>
const todaySchema = record({
  book: record({ name: maybe(string()), description: maybe(string()), isDefault: boolean() }),
  /** What is left to do. */
  learnCount: wholeNumber,
  reviewCount: wholeNumber,
  /** Right answers that the day takes, and those that were given. */
  totalSteps: wholeNumber,
  completedSteps: wholeNumber,
  /** Of the whole book. */
  unseenCount: wholeNumber,
  /** Reviews for which the day's plan has no room. */
  dueCount: nullish(wholeNumber, 0),
  totalWords: wholeNumber,
  /** Some of those that are left. */
  words: list(record({ word: string(), description: maybe(string()) })),
})
const keptSchema = record({ date: string(), today: todaySchema })

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly today: Today | undefined
}

interface App {
  readonly learning: Pick<LearningDay, 'subscribe' | 'state' | 'refreshData'>
  readonly dictionary: Pick<WordRepository, 'getWords'>
  readonly language: Pick<DictMode, 'subscribe' | 'dbLanguage'>
  readonly learner: Pick<Learner, 'subscribe' | 'state'>
  readonly preferences: Pick<Preferences, 'getJson' | 'setJson'>
  readonly clock: Pick<Clock, 'now'>
}

/** As many as home has room for. */
const count = 4

/**
 * What home tells of the day. It remembers the last look, so that a learner who comes back sees it before the databases are
 * open.
 */
export class TodayWords extends Store<State> {
  static make = ({ get }: Services) =>
    new TodayWords({
      learning: get(LearningDay),
      dictionary: get(WordRepository),
      language: get(DictMode),
      learner: get(Learner),
      preferences: get(Preferences),
      clock: get(Clock),
    })

  #turn = 0

  constructor(private readonly app: App) {
    super({ status: 'loading', today: undefined })
    this.#showLast()
    app.learner.subscribe(() => this.#showLast())
  }

  /** Asks the backend, too. False when there is nothing to show after it. */
  async refresh(): Promise<boolean> {
    const { learning } = this.app
    await learning.refreshData({ forceRemote: true })
    await this.#follow()
    return learning.state.status === 'ready'
  }

  protected override watched(): Off {
    const follow = () => void this.#follow()
    const offs = [this.app.learning.subscribe(follow), this.app.language.subscribe(follow)]
    follow()
    return () => {
      for (const off of offs) off()
    }
  }

  get #date() {
    return new Date(this.app.clock.now()).toDateString()
  }

  get #key() {
    return `home_today_${this.app.learner.state.supabaseUserId}`
  }

  /** What this learner saw the last time, if that was today. */
  #showLast() {
    this.#turn++ // what is being described is that of the learner before
    const kept = read(keptSchema, this.app.preferences.getJson(this.#key))
    const today = kept.ok && kept.value.date === this.#date ? kept.value.today : undefined
    this.update({ status: today ? 'ready' : 'loading', today })
  }

  async #follow() {
    const turn = ++this.#turn
    const { status, currentGlossaryBook: book, bookLearningStats, tasks } = this.app.learning.state
    if (status === 'loading') return this.state.today ? undefined : this.update({ status })
    if (status === 'failed' || !book) return this.update({ status: 'failed', today: undefined })
    const { totalLearn, totalReview, completedLearn, completedReview, totalSteps, completedSteps } = tasks.progress
    // They are asked in an order that is mixed anew each time; here they keep their places.
    const left = tasks.pending.map(({ word }) => word).toSorted()
    const plain: Today = {
      book: { name: book.name, description: book.description, isDefault: book.isDefault },
      learnCount: totalLearn - completedLearn,
      reviewCount: totalReview - completedReview,
      totalSteps,
      completedSteps,
      unseenCount: bookLearningStats.unseenCount,
      dueCount: bookLearningStats.dueReviewCount,
      totalWords: bookLearningStats.totalWords,
      words: left.slice(0, count).map((word) => ({ word, description: null })),
    }
    // At the first start, the dictionary comes much later than the learner's words.
    if (!this.state.today) this.update({ status: 'ready', today: plain })
    const today = { ...plain, words: await this.#describe(plain.words) }
    if (turn !== this.#turn) return
    this.update({ status: 'ready', today })
    this.app.preferences.setJson(this.#key, { date: this.#date, today })
  }

  async #describe(words: Today['words']): Promise<Today['words']> {
    const found = await this.app.dictionary.getWords(words.map(({ word }) => word)).catch((exception) => {
      logHandle(exception, "Today's words have no definitions")
      return []
    })
    return words.map(({ word }, index) => ({ word, description: found[index]?.description ?? null }))
  }
}
