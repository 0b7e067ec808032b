import { Clock } from '#/base/Clock'
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import { LearningDay } from '#/model/learning/LearningDay'
import { UserWordLearningRepository } from '#/model/learning/UserWordLearningRepository'
import type { TypingAttemptEvidence } from '#/model/typing/WordTypingController'
import { AssessmentEvidence } from './AssessmentEvidence'
import { type AssessmentOffer, AssessmentOffers, type AssessmentPlace } from './AssessmentOffers'
import { type WordAssessmentBatch, WordAssessmentRepository } from './WordAssessmentRepository'
import { resultFor } from './wordAssessmentPolicy'

const longestResponseMs = 300_000

interface State {
  /**
   * "foreign": the learner has no such test. "finishing": all words are typed, and the backend hears of it. "unfinished": it
   * couldn't be reached.
   */
  readonly status: 'loading' | 'failed' | 'foreign' | 'typing' | 'finishing' | 'unfinished' | 'finished'
  /** Those that are done come first. */
  readonly items: readonly WordAssessmentItem[]
  /** What else can be tested; it is looked up once the test is finished. */
  readonly next: AssessmentOffer | undefined
}

const isPending = ({ result }: WordAssessmentItem) => result === 'pending'

/** One test in the app: the learner types the words that are spoken. It goes on where it stood, whatever came between. */
export class WordAssessment extends Store<State> {
  static open = ({ get }: Services, sessionId: string, logId?: string) =>
    new WordAssessment(sessionId, logId, {
      assessments: get(WordAssessmentRepository),
      evidence: get(AssessmentEvidence),
      offers: get(AssessmentOffers),
      progress: get(UserWordLearningRepository),
      learning: get(LearningDay),
      clock: get(Clock),
    })

  #place: AssessmentPlace = { userGlossaryBookId: null }
  #shownAt = 0

  constructor(
    private readonly sessionId: string,
    /** The learning session whose words are tested, also when an earlier test of them has the session's name already. */
    private readonly logId: string | undefined,
    private readonly app: {
      readonly assessments: Pick<WordAssessmentRepository, 'open'>
      readonly evidence: Pick<AssessmentEvidence, 'add' | 'apply' | 'send'>
      readonly offers: Pick<AssessmentOffers, 'load' | 'start'>
      readonly progress: Pick<UserWordLearningRepository, 'getAllLearningStatuses'>
      readonly learning: Pick<LearningDay, 'refreshData'>
      readonly clock: Pick<Clock, 'now'>
    },
  ) {
    super({ status: 'loading', items: [], next: undefined })
  }

  /** Whose words are tested. */
  get place(): AssessmentPlace {
    return this.#place
  }

  async load(): Promise<void> {
    this.update({ status: 'loading' })
    const opened = await this.app.assessments.open(this.sessionId, 'app')
    if (!opened.ok) return this.update({ status: opened.error === 'missing' ? 'foreign' : 'failed' })
    const { session } = opened.value
    const { userGlossaryBookId, sourceCompletionLogId } = session
    this.#place = { userGlossaryBookId, sourceCompletionLogId: this.logId ?? sourceCompletionLogId }
    const items = await this.app.evidence.apply(opened.value.items)
    if (!items) return this.update({ status: 'failed' })
    this.#shownAt = this.app.clock.now()
    if (session.status === 'completed') return this.#showResult(items)
    this.update({ status: 'typing', items })
    if (!items.some(isPending)) await this.finish()
  }

  /** Another word is spoken. */
  showWord() {
    this.#shownAt = this.app.clock.now()
  }

  /** Keeps a mistake, a hint, or that a word is finished. */
  record({ word, errorCount, hintUsed }: TypingAttemptEvidence, completed: boolean) {
    const item = this.state.items.find((item) => item.word === word)
    if (!item || !isPending(item)) return
    const time = this.app.clock.now() - this.#shownAt
    const responseTimeMs = completed ? Math.round(Math.min(Math.max(time, 0), longestResponseMs)) : null
    void this.app.evidence.add(item, { completed, hintUsed, errorCount, responseTimeMs })
    const known: WordAssessmentItem = {
      ...item,
      hintUsed: item.hintUsed || hintUsed,
      errorCount: Math.max(item.errorCount, errorCount),
      result: completed ? resultFor({ errorCount, hintUsed }, item) : item.result,
    }
    this.update({ items: this.state.items.map((other) => (other === item ? known : other)) })
  }

  /** Makes sure that the backend has all results, and that the failed words are learned again. */
  async finish(): Promise<void> {
    const { assessments, evidence, progress, learning } = this.app
    if (this.state.status === 'finishing') return
    this.update({ status: 'finishing' })
    const opened = (await evidence.send()) ? await assessments.open(this.sessionId, 'app') : undefined
    if (!opened?.ok || opened.value.session.status !== 'completed') {
      logWarning('Word assessment finish failed')
      return this.update({ status: 'unfinished' })
    }
    await progress.getAllLearningStatuses('awaitRemote') // the day is chosen by them
    void learning.refreshData()
    await this.#showResult(opened.value.items)
  }

  /** The next test of the same words. */
  startNext(): Promise<WordAssessmentBatch | undefined> {
    return this.app.offers.start(this.#place)
  }

  async #showResult(items: readonly WordAssessmentItem[]) {
    this.update({ status: 'finished', items })
    this.update({ next: await this.app.offers.load(this.#place) })
  }
}
