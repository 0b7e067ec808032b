import { boolean, type InferOutput, nullish, picklist, string } from 'valibot'
import type { Clock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { logError } from '#/base/log'
import type { Services } from '#/base/Services'
import { jsonObject, list, maybe, read, record, wholeNumber } from '#/base/schema'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { Outbox } from '#/data/outbox/Outbox'
import { Outboxes } from '#/data/outbox/Outboxes'
import { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { applyAnswer, applyWish } from './applyAnswer'
import { learningTypes } from './LearningStatus'

const longestMs = 300_000
const partSize = 100
/** Newer progress may come again and again while another phone is used. */
const tries = 5

/** One answer of the learner's, or what they want to become of the word. */
export type WordAnswer = InferOutput<typeof answerSchema>
const answerSchema = record({
  id: string(),
  userId: string(),
  word: string(),
  type: picklist(['learn', 'review']),
  result: picklist([1, 2, 3]),
  shouldClearCorrectCount: nullish(boolean(), false),
  wish: maybe(picklist(['familiar', 'anew'])),
  responseTimeMs: maybe(wholeNumber),
  learningAt: string(),
  /** A moment of the day for which it counts, when that is the one before. */
  countsFor: maybe(string()),
  userGlossaryBookId: maybe(string()),
})

/** What the learner showed with a word, and how long it took. */
export type GivenAnswer = Pick<WordAnswer, 'word' | 'type' | 'result' | 'userGlossaryBookId'> &
  Partial<Pick<WordAnswer, 'shouldClearCorrectCount' | 'wish'>> & { readonly responseTimeMs?: number }

/** @param day a moment of the day for which the answer counts. */
export const createAnswer = (
  { responseTimeMs, ...given }: GivenAnswer,
  userId: string,
  clock: Pick<Clock, 'now'>,
  day = clock.now(),
): WordAnswer => ({
  id: crypto.randomUUID(),
  userId,
  shouldClearCorrectCount: false,
  wish: null,
  ...given,
  responseTimeMs: responseTimeMs === undefined ? null : Math.round(Math.min(Math.max(responseTimeMs, 0), longestMs)),
  learningAt: new Date(clock.now()).toISOString(),
  countsFor: day < clock.now() ? new Date(day).toISOString() : null,
})

const receiptSchema = record({ is_kept: boolean(), known_answers: list(string()), statuses: list(jsonObject) })

/** The learner's words with their progress. */
export type Statuses = ReadonlyMap<string, UserWordLearningStatus>

/** Two phones may each have begun a word: the newer status of it comes later. */
export const byWord = (statuses: readonly UserWordLearningStatus[]): Statuses =>
  new Map(statuses.map((status) => [status.word, status]))

/** An answer, as far as it doesn't depend on the progress with its word. */
export type AnswerNote = Omit<UserWordLearningLog, 'statusBefore' | 'statusAfter'>
export const noteOf = ({ type, result, ...answer }: WordAnswer): AnswerNote => {
  const { id, userId, word, learningAt, responseTimeMs, userGlossaryBookId } = answer
  const details = { learningResult: result, learningType: learningTypes[type], responseTimeMs, userGlossaryBookId }
  return { id, userId, word, learningAt, ...details }
}

/** What the answers, in their order, make of the words, and the log of them. */
export function applyAnswers(known: Statuses, answers: readonly WordAnswer[]) {
  const statuses = new Map<string, UserWordLearningStatus>()
  const logs = answers.map((answer): UserWordLearningLog => {
    const { id, userId, word, wish } = answer
    const at = Date.parse(answer.learningAt)
    const before =
      statuses.get(word) ?? known.get(word) ?? UserWordLearningStatus.create({ id, userId, word }, { now: () => at })
    const next = wish
      ? applyWish(before, wish, at)
      : applyAnswer(before, answer, at, Date.parse(answer.countsFor ?? answer.learningAt))
    // This phone's clock may be behind that of another one.
    const updatedAt = new Date(Math.max(at, Date.parse(before.updatedAt) + 1)).toISOString()
    statuses.set(word, { ...next, updatedAt })
    return { ...noteOf(answer), statusBefore: before.learningStatus, statusAfter: next.learningStatus }
  })
  return { statuses, logs }
}

/**
 * Brings the learner's answers to the backend. As long as it doesn't know them, they are applied to whatever progress this
 * phone has: so they outlive the app, and nothing that another phone has learned meanwhile gets lost.
 */
export class WordAnswers {
  static make = ({ get }: Services) => new WordAnswers(get(RepositoryService), get(SupabaseDataSource), get(Outboxes))

  /** There was newer progress with some of the words, from another phone. */
  readonly surprises = new Events<void>()
  readonly #outbox: Outbox<WordAnswer>
  /** The last time that this phone's copy took over what the backend had got. */
  #taking: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly repository: Pick<RepositoryService, 'userId' | 'get' | 'take'>,
    private readonly procedures: Pick<SupabaseDataSource, 'rpc'>,
    outboxes: Pick<Outboxes, 'open'>,
  ) {
    this.#outbox = outboxes.open({
      key: 'word_answers_queue',
      schema: answerSchema,
      getOwner: ({ userId }) => userId,
      getLearner: () => repository.userId,
      deliver: (answers) => this.#deliver(answers),
      partSize,
    })
  }

  /** False when this phone can't keep it. */
  async add(answer: WordAnswer): Promise<boolean> {
    const isKept = answer.userId !== '' && (await this.#outbox.add(answer))
    if (isKept) void this.send()
    else logError(`Failed to persist learning log for "${answer.word}".`)
    return isKept
  }

  /** True when the backend knows all answers. */
  send(): Promise<boolean> {
    return this.#outbox.send()
  }

  /**
   * Reads something of this phone's copy, and the answers that aren't in it yet. Nothing when one of them can't be read.
   */
  async readWith<Known>(
    readCopy: () => Promise<Known | undefined>,
  ): Promise<{ readonly known: Known; readonly waiting: readonly WordAnswer[] } | undefined> {
    const taking = this.#taking
    await taking
    const all = await this.#outbox.getItems()
    const id = (all ?? []).map((answer) => answer.id)
    const logs = await this.repository.get(UserWordLearningLog, { where: { id } })
    const known = await readCopy()
    if (!all || !logs.ok || known === undefined) return undefined
    // Some went over meanwhile: they mustn't count twice, nor not at all.
    if (taking !== this.#taking) return this.readWith(readCopy)
    const included = new Set(logs.value.map((log) => log.id))
    return { known, waiting: all.filter((answer) => !included.has(answer.id)) }
  }

  async #deliver(answers: readonly WordAnswer[]): Promise<'taken' | 'refused' | 'unreached'> {
    const where = { userId: this.repository.userId, word: [...new Set(answers.map(({ word }) => word))] }
    const copy = await this.repository.get(UserWordLearningStatus, { where, orderBy: { updatedAt: 'asc' } })
    if (!copy.ok) return 'unreached'
    let known = byWord(copy.value)
    let left = answers
    for (let time = 0; time < tries; time++) {
      const { statuses, logs } = applyAnswers(known, left)
      const answer = await this.procedures.rpc('keep_word_answers', {
        p_statuses: [...statuses.values()].map((status) => ({
          ...UserWordLearningStatus.toRemoteRow(status),
          based_on: known.get(status.word)?.updatedAt ?? null,
        })),
        p_answers: logs.map((log) => UserWordLearningLog.toRemoteRow(log)),
      })
      if (!answer.ok) return answer.error.kind
      const receipt = read(receiptSchema, answer.value)
      if (!receipt.ok) return 'unreached'
      const { is_kept: isKept, known_answers: before, statuses: rows } = receipt.value
      const included = logs.filter(({ id }) => isKept || before.includes(id))
      const taking = this.repository.take(
        // By the newest of these times a phone asks for what is new, and of what came before this answer it may know nothing.
        [UserWordLearningStatus, rows.map((row) => ({ ...row, synced_at: null }))],
        [UserWordLearningLog, included.map((log) => UserWordLearningLog.toRemoteRow(log))],
      )
      this.#taking = taking
      if (!(await taking)) return 'unreached'
      left = left.filter(({ id }) => !isKept && !before.includes(id))
      if (!isKept) this.surprises.tell()
      if (left.length === 0) return 'taken'
      known = byWord(
        rows.flatMap((row) => {
          const status = UserWordLearningStatus.fromRemoteRow(row)
          return status.ok ? [status.value] : []
        }),
      )
    }
    return 'unreached'
  }
}
