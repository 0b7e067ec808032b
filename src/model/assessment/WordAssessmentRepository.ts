import { type InferOutput, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { generateNamedUuid } from '#/base/digests'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { read, record } from '#/base/schema'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import { WordAssessmentSession } from '#/data/synced/models/WordAssessmentSession'
import { newSince } from '#/data/synced/Query'
import { type RepositoryPolicy, RepositoryService } from '#/data/synced/RepositoryService'

/** In the app the learner types what is spoken; on paper it is written by hand and graded afterwards. */
export type WordAssessmentMode = 'app' | 'paper'

export interface WordAssessmentBatch {
  readonly session: WordAssessmentSession
  readonly items: readonly WordAssessmentItem[]
}

const rowSchema = record({ id: string() })

const byId = (one: WordAssessmentItem, other: WordAssessmentItem) => (one.id < other.id ? -1 : 1)
const isPending = ({ result }: WordAssessmentItem) => Number(result === 'pending')

/** The tests of words that the learner should know. Only the backend changes them. */
export class WordAssessmentRepository {
  static make = ({ get }: Services) =>
    new WordAssessmentRepository(get(RepositoryService), get(SupabaseDataSource), get(Clock))

  /** Whose tests are all on this phone, and until when. */
  #history: { readonly userId: string; readonly until: string } | undefined

  constructor(
    private readonly repository: Pick<RepositoryService, 'get' | 'refreshAll' | 'userId' | 'waitForPendingWrites'>,
    private readonly procedures: Pick<SupabaseDataSource, 'rpc'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  async getSession(id: string, policy: RepositoryPolicy): Promise<WordAssessmentSession | undefined> {
    return this.#findSession({ id }, policy)
  }

  /** A test with its words, as the backend has them. "missing": this learner has no such test. */
  async open(id: string, mode: WordAssessmentMode): Promise<Outcome<WordAssessmentBatch, 'missing' | 'unreached'>> {
    const found = await this.repository.get(WordAssessmentSession, { where: { id, mode } }, { policy: 'awaitRemote' })
    const [session] = found.ok ? found.value : []
    if (!session) return refusal(found.ok || found.error === 'refused' ? 'missing' : 'unreached')
    const items = await this.getItems(id, 'awaitRemote')
    return items.length > 0 ? success({ session, items }) : refusal('unreached')
  }

  /** The newest test after a learning session. */
  getSessionForSource(
    sourceCompletionLogId: string,
    mode: WordAssessmentMode,
    status: WordAssessmentSession['status'],
    policy: RepositoryPolicy,
  ): Promise<WordAssessmentSession | undefined> {
    return this.#findSession({ userId: this.repository.userId, sourceCompletionLogId, mode, status }, policy)
  }

  /** The newest test of a book's words in the app. */
  getLatestBookSession(
    userGlossaryBookId: string,
    status: WordAssessmentSession['status'],
    policy: RepositoryPolicy,
  ): Promise<WordAssessmentSession | undefined> {
    return this.#findSession({ userId: this.repository.userId, userGlossaryBookId, mode: 'app', status }, policy)
  }

  /** Those that are done first; mixed, but on every phone and every time in the same way. */
  async getItems(sessionId: string, policy: RepositoryPolicy): Promise<readonly WordAssessmentItem[]> {
    const found = await this.repository.get(WordAssessmentItem, { where: { sessionId } }, { policy })
    const items = found.ok ? found.value : []
    return items.toSorted((one, other) => isPending(one) - isPending(other) || byId(one, other))
  }

  /** The words of all tests, those that were done last first. Thousands are fetched once; after that, what is new. */
  async getItemsForUser(): Promise<readonly WordAssessmentItem[]> {
    const { userId } = this.repository
    const assessedAt = newSince(this.#history?.userId === userId ? this.#history.until : undefined)
    const news = { model: WordAssessmentItem, query: { where: { userId, assessedAt } } }
    const isFetched = await this.repository.refreshAll([news])
    const query = { where: { userId }, orderBy: { assessedAt: 'desc' } } as const
    const found = await this.repository.get(WordAssessmentItem, query)
    const items = found.ok ? found.value : []
    const newest = items[0]?.assessedAt
    if (isFetched && newest) this.#history = { userId, until: newest }
    return items
  }

  /** Makes a test of these words, or gives back the one that is open. Nothing when the backend can't do it now. */
  async createBatch(
    statuses: readonly UserWordLearningStatus[],
    {
      mode = 'app' as WordAssessmentMode,
      userGlossaryBookId = null as string | null,
      sourceCompletionLogId = null as string | null,
    } = {},
  ): Promise<WordAssessmentBatch | undefined> {
    if (!(await this.repository.waitForPendingWrites())) return undefined // it judges by the words' present statuses
    const session = WordAssessmentSession.create({ userId: '', assessmentDate: '' }, this.clock)
    const answer = await this.procedures.rpc('create_word_assessment_batch', {
      p_user_glossary_book_id: userGlossaryBookId,
      p_source_completion_log_id: sourceCompletionLogId,
      p_mode: mode,
      p_items: statuses.map(({ word, learningStatus, updatedAt }) => ({
        id: generateNamedUuid(`tavrino:word-assessment-item:${session.id}:${word}`),
        word,
        original_learning_status: learningStatus,
        original_status_updated_at: updatedAt,
      })),
    })
    const row = read(rowSchema, answer.ok && Array.isArray(answer.value) ? answer.value[0] : undefined)
    return row.ok ? this.#readBatch(row.value) : undefined
  }

  async #readBatch({ id }: InferOutput<typeof rowSchema>): Promise<WordAssessmentBatch | undefined> {
    const session = await this.getSession(id, 'awaitRemote')
    const items = await this.getItems(id, 'awaitRemote')
    return session && items.length > 0 ? { session, items } : undefined
  }

  async #findSession(where: Partial<WordAssessmentSession>, policy: RepositoryPolicy) {
    // Of the open ones all are asked for, so that none stays open here that was finished on another phone.
    const limit = where.status === 'in_progress' ? undefined : 1
    const query = { where, orderBy: { startedAt: 'desc' }, limit } as const
    const found = await this.repository.get(WordAssessmentSession, query, { policy })
    return found.ok ? found.value[0] : undefined
  }
}
