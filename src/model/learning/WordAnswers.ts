import type { Clock } from '#/base/Clock'
import { logError } from '#/base/log'
import { inTurn } from '#/base/timing/inTurn'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { type Answer, applyAnswer, forget } from './applyAnswer'
import type { LearningEvent, LearningEvents } from './LearningEvents'
import { learningResults, learningTypes } from './LearningStatus'
import type { UserWordLearningRepository } from './UserWordLearningRepository'

const longestAnswerMs = 300_000

/** What the learner showed with a word, and how long it took. */
export interface RecordedAnswer extends Answer {
  readonly word: string
  readonly responseTimeMs?: number
}

interface App {
  readonly repository: Pick<UserWordLearningRepository, 'getOrCreateWordLearningStatus' | 'saveAnswer'>
  readonly events: Pick<LearningEvents, 'tell'>
  readonly clock: Pick<Clock, 'now'>
}

/** The new status of the word; nothing when the answer can't be kept. */
type Kept = Promise<UserWordLearningStatus | undefined>

/** Keeps what the learner answers with a book, and what the answers make of its words. */
export class WordAnswers {
  /** Two answers to a word must not start from the same status. */
  readonly #inTurn = inTurn()

  constructor(private readonly app: App) {}

  record(answer: RecordedAnswer, bookId: string | undefined): Kept {
    const change = (status: UserWordLearningStatus) => applyAnswer(status, answer, this.app.clock.now())
    return this.#save(answer, bookId, change, 'answered')
  }

  /** The learner has shown that the word needs no more learning. */
  markFamiliar(answer: Omit<RecordedAnswer, 'result'>, bookId: string | undefined): Kept {
    const change = (status: UserWordLearningStatus) => ({ ...status, learningStatus: 'familiar' })
    return this.#save({ ...answer, result: learningResults.correct }, bookId, change, 'markedFamiliar')
  }

  /** Has the word learned anew. */
  forget(word: string, bookId: string | undefined): Kept {
    return this.#save({ word, type: 'learn', result: learningResults.wrong }, bookId, forget, 'wordReset')
  }

  /** Ends when all answers are kept that were given until now. */
  async settle(): Promise<void> {
    await this.#inTurn(async () => {})
  }

  /** The newer progress with a word counts, and this phone's clock may be behind that of another one. */
  #timeAfter({ updatedAt }: UserWordLearningStatus): string {
    return new Date(Math.max(this.app.clock.now(), Date.parse(updatedAt) + 1)).toISOString()
  }

  #save(
    { word, type, result, responseTimeMs }: RecordedAnswer,
    bookId: string | undefined,
    change: (status: UserWordLearningStatus) => UserWordLearningStatus,
    step: LearningEvent['step'],
  ): Kept {
    const { repository, events } = this.app
    return this.#inTurn(async () => {
      const status = await repository.getOrCreateWordLearningStatus(word)
      const next = status && { ...change(status), updatedAt: this.#timeAfter(status) }
      const isSaved =
        status &&
        next &&
        (await repository.saveAnswer(next, {
          learningResult: result,
          learningType: learningTypes[type],
          responseTimeMs:
            responseTimeMs === undefined ? null : Math.round(Math.min(Math.max(responseTimeMs, 0), longestAnswerMs)),
          statusBefore: status.learningStatus,
          userGlossaryBookId: bookId ?? null,
        }))
      events.tell({ step, isDone: Boolean(isSaved) })
      if (isSaved) return next
      logError(`Failed to persist learning log for "${word}".`)
      return undefined
    })
  }
}
