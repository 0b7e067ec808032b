import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import type { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import type { WordAssessmentSession } from '#/data/synced/models/WordAssessmentSession'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { UserWordLearningRepository } from '#/model/learning/UserWordLearningRepository'
import { AssessmentEvidence } from './AssessmentEvidence'
import { type WordAssessmentBatch, type WordAssessmentMode, WordAssessmentRepository } from './WordAssessmentRepository'
import { newAssessmentBatch, unverifiedMasteredWords } from './wordAssessmentPolicy'

/** Whose words are tested: those of a book or, with a learning session, those of that session. */
export interface AssessmentPlace {
  readonly userGlossaryBookId: string | null
  readonly sourceCompletionLogId?: string | null
}

/** What there is to test. */
export interface AssessmentOffer {
  /** All words that may be tested, and those of the next test. */
  readonly eligibleWords: readonly string[]
  readonly batch: readonly UserWordLearningStatus[]
  /** The open test or, when there is nothing left to test, the last one. */
  readonly session: WordAssessmentSession | undefined
  readonly items: readonly WordAssessmentItem[]
}

const nothing: AssessmentOffer = { eligibleWords: [], batch: [], session: undefined, items: [] }

interface State {
  /** By the keys of their places. What was known the last time stays until there is something newer. */
  readonly offers: ReadonlyMap<string, AssessmentOffer>
}

/** What the learner can do here, if anything. */
export function getOfferAction({
  session,
  batch,
  items,
}: AssessmentOffer): 'start' | 'continue' | 'result' | undefined {
  if (session?.status === 'in_progress') return 'continue'
  if (batch.length > 0) return 'start'
  return items.length > 0 ? 'result' : undefined
}

/** Which mastered words of a book or of a learning session can be tested, and how far their tests are. */
export class AssessmentOffers extends Store<State> {
  static make = ({ get }: Services) =>
    new AssessmentOffers({
      assessments: get(WordAssessmentRepository),
      evidence: get(AssessmentEvidence),
      learning: get(UserWordLearningRepository),
      books: get(UserGlossaryBookRepository),
      clock: get(Clock),
    })

  static keyOf({ userGlossaryBookId, sourceCompletionLogId }: AssessmentPlace): string {
    return sourceCompletionLogId ?? userGlossaryBookId ?? ''
  }

  readonly #turns = new Map<string, number>()

  constructor(
    private readonly app: {
      readonly assessments: WordAssessmentRepository
      readonly evidence: Pick<AssessmentEvidence, 'apply'>
      readonly learning: Pick<UserWordLearningRepository, 'getAllLearningStatuses' | 'getSessionWords'>
      readonly books: Pick<UserGlossaryBookRepository, 'getBook' | 'getWords'>
      readonly clock: Pick<Clock, 'now'>
    },
  ) {
    super({ offers: new Map() })
  }

  async load(place: AssessmentPlace): Promise<AssessmentOffer> {
    const { assessments, evidence, learning, clock } = this.app
    const key = AssessmentOffers.keyOf(place)
    const turn = (this.#turns.get(key) ?? 0) + 1
    this.#turns.set(key, turn)

    const [words, statuses, history, open] = await Promise.all([
      this.#getWords(place),
      learning.getAllLearningStatuses('awaitRemote'),
      assessments.getItemsForUser(),
      this.#findSession(place, 'in_progress'),
    ])
    if (!words || !statuses) return this.#keep(key)
    const known = [history, statuses, clock.now()] as const
    const batch = newAssessmentBatch(words, ...known)
    const session = open ?? (batch.length === 0 ? await this.#findSession(place, 'completed') : undefined)
    const items = session ? await evidence.apply(await assessments.getItems(session.id, 'awaitRemote')) : []
    if (!items) return this.#keep(key)
    const offer = { eligibleWords: unverifiedMasteredWords(words, ...known), batch, session, items }
    // Else a newer question is on its way.
    if (turn === this.#turns.get(key)) this.update({ offers: new Map(this.state.offers).set(key, offer) })
    return offer
  }

  /** The open test, or a new one. Nothing when there are no words to test, or when the backend can't be reached. */
  async start(place: AssessmentPlace, mode: WordAssessmentMode = 'app'): Promise<WordAssessmentBatch | undefined> {
    const { session, items, batch } = await this.load(place)
    if (session?.mode === mode && (session.status === 'in_progress' || batch.length === 0)) return { session, items }
    if (batch.length === 0) return undefined
    const made = await this.app.assessments.createBatch(batch, { mode, ...place })
    if (made?.session.status !== 'completed') return made
    // A learning session has one test of each kind. Those that follow are its book's.
    return this.app.assessments.createBatch(batch, { mode, userGlossaryBookId: place.userGlossaryBookId })
  }

  /** What can't be looked up now stays as it was known; who waits for a first answer learns that there is none. */
  #keep(key: string): AssessmentOffer {
    const known = this.state.offers.get(key)
    if (!known) this.update({ offers: new Map(this.state.offers).set(key, nothing) })
    return known ?? nothing
  }

  async #getWords({
    userGlossaryBookId,
    sourceCompletionLogId,
  }: AssessmentPlace): Promise<readonly string[] | undefined> {
    const { learning, books } = this.app
    if (sourceCompletionLogId) return learning.getSessionWords(sourceCompletionLogId)
    if (!userGlossaryBookId) return []
    const book = await books.getBook(userGlossaryBookId)
    const words = book && (await books.getWords(book, { isReadLocal: true }))
    return words?.map(({ word }) => word)
  }

  /** What is tested in the app comes first. */
  async #findSession(
    { userGlossaryBookId, sourceCompletionLogId }: AssessmentPlace,
    status: WordAssessmentSession['status'],
  ): Promise<WordAssessmentSession | undefined> {
    const { assessments } = this.app
    if (!sourceCompletionLogId)
      return userGlossaryBookId
        ? assessments.getLatestBookSession(userGlossaryBookId, status, 'awaitRemote')
        : undefined
    const find = (mode: WordAssessmentMode) =>
      assessments.getSessionForSource(sourceCompletionLogId, mode, status, 'awaitRemote')
    return (await find('app')) ?? find('paper')
  }
}
