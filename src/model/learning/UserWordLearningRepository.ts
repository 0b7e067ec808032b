import { nullish, parse, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { dayOf, endOfDay, startOfDay } from '#/base/dates/calendar'
import { isJsonObject, parseJson } from '#/base/json'
import { logInfo } from '#/base/log'
import type { Services } from '#/base/Services'
import { readableOnes, record, wholeNumber } from '#/base/schema'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { Question } from '#/data/synced/LocalRecords'
import { UserLearningSummary } from '#/data/synced/models/UserLearningSummary'
import { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { newSince, type Query } from '#/data/synced/Query'
import { type RepositoryPolicy, RepositoryService } from '#/data/synced/RepositoryService'
import type { PulledModel, RecordOf } from '#/data/synced/SyncedModel'
import { Preferences } from '#/platform/Preferences'
import { type LatestDays, longestPauseMs } from './currentSession'
import type { LearningStatus } from './LearningStatus'
import { type AnswerNote, applyAnswers, byWord, noteOf, WordAnswers } from './WordAnswers'

/** Whether the backend knew of no word that the learner has learned. The learner's id follows. */
const newLearnerKey = 'has_learned_nothing_'

const contentSchema = readableOnes(
  record({ word: nullish(string(), ''), type: nullish(string(), ''), errors: nullish(wholeNumber, 0) }),
)

/** The words of a finished session, each with "learn" or "review" and the number of mistakes. */
export function getContentData({ content }: Pick<UserWordLearningCompletionLog, 'content'>) {
  const json = parseJson(content)
  return parse(contentSchema, Array.isArray(json) ? json : [])
}

/**
 * A session that the backend has opened or closed. "later": it can't be reached. "missing": there is none, or it can't be
 * read.
 */
export type ChangedSession = UserWordLearningCompletionLog | 'later' | 'missing'

/** What the learner has learned: statuses, answers and sessions, which the phone shares with the hosted backend. */
export class UserWordLearningRepository {
  static make = ({ get }: Services) =>
    new UserWordLearningRepository(
      get(RepositoryService),
      get(SupabaseDataSource),
      get(WordAnswers),
      get(Clock),
      get(Preferences),
    )

  constructor(
    private readonly repository: RepositoryService,
    private readonly procedures: Pick<SupabaseDataSource, 'rpc'>,
    private readonly answers: Pick<WordAnswers, 'readWith' | 'send'>,
    private readonly clock: Pick<Clock, 'now'>,
    private readonly preferences: Pick<Preferences, 'get' | 'set'>,
  ) {}

  get userId(): string {
    return this.repository.userId
  }

  /**
   * One for each word that the learner has begun. Nothing when they can't be read: that isn't the same as none.
   *
   * @param policy "awaitRemote" fetches what has changed since the last time.
   */
  async getAllLearningStatuses(
    policy: 'localOnly' | 'awaitRemote' = 'localOnly',
  ): Promise<readonly UserWordLearningStatus[] | undefined> {
    const where = { userId: this.userId }
    if (policy === 'awaitRemote') await this.repository.refreshAll([await this.#askForChangedStatuses()])
    const found = await this.answers.readWith(() =>
      this.#read(UserWordLearningStatus, { where, orderBy: { updatedAt: 'asc' } }),
    )
    if (!found) return undefined
    const known = byWord(found.known)
    return [...new Map([...known, ...applyAnswers(known, found.waiting).statuses]).values()]
  }

  /** By how many the answers that wait here change the number of mastered words. */
  async countNewlyMastered(): Promise<number> {
    const where = { userId: this.userId }
    const found = await this.answers.readWith(() => this.#read(UserWordLearningStatus, { where }))
    if (!found || found.waiting.length === 0) return 0
    const known = byWord(found.known)
    const isMastered = (status?: UserWordLearningStatus) => /^(done|familiar)$/.test(status?.learningStatus ?? '')
    const changed = [...applyAnswers(known, found.waiting).statuses.values()]
    return changed.reduce(
      (sum, status) => sum + Number(isMastered(status)) - Number(isMastered(known.get(status.word))),
      0,
    )
  }

  /**
   * Whether this phone knows how far the learner is. As long as it doesn't, every word looks new.
   */
  async knowsProgress(): Promise<boolean> {
    const newest = await this.#getNewestStatus()
    return newest.ok && (newest.value.length > 0 || this.preferences.get(newLearnerKey + this.userId) === 'true')
  }

  /**
   * The answers and sessions of today and yesterday, with one book or with all, the first ones first. Nothing when they can't
   * be read.
   */
  async getLatestDays(
    userGlossaryBookId?: string,
  ): Promise<Pick<LatestDays, 'now' | 'answers' | 'sessions'> | undefined> {
    const where = { userId: this.userId, ...(userGlossaryBookId && { userGlossaryBookId }) }
    const time = this.#sinceYesterday
    const [found, sessions] = await Promise.all([
      this.answers.readWith(() =>
        this.#read(UserWordLearningLog, { where: { ...where, learningAt: time }, orderBy: { learningAt: 'asc' } }),
      ),
      this.#read(UserWordLearningCompletionLog, {
        where: { ...where, createdAt: time },
        orderBy: { createdAt: 'asc' },
      }),
    ])
    if (!found || !sessions) return undefined
    const isMeant = (note: AnswerNote) =>
      Date.parse(note.learningAt) >= Date.parse(time.gte) &&
      (!userGlossaryBookId || note.userGlossaryBookId === userGlossaryBookId)
    const timeOf = ({ learningAt }: AnswerNote) => Date.parse(learningAt)
    // Another phone may have gone on while those that wait were given in a tunnel.
    const answers = [...found.known, ...found.waiting.map(noteOf).filter(isMeant)].sort(
      (one, other) => timeOf(one) - timeOf(other),
    )
    return { now: this.clock.now(), answers, sessions }
  }

  /** The book with which the learner learned last, on any phone: null for a new one. Nothing when that can't be known. */
  async getLatestBookId(): Promise<string | null | undefined> {
    const isNew = this.preferences.get(newLearnerKey + this.userId) === 'true'
    const latest = { where: { userId: this.userId }, orderBy: { createdAt: 'desc' }, limit: 1 } as const
    const policy = isNew ? 'localOnly' : 'awaitRemoteWhenNoneExist'
    const found = await this.#read(UserWordLearningCompletionLog, latest, policy)
    return found && (found[0]?.userGlossaryBookId ?? null)
  }

  /** The words of a session. Nothing when they can't be had. */
  async getSessionWords(id: string): Promise<readonly string[] | undefined> {
    const found = await this.#read(UserWordLearningCompletionLog, { where: { id } }, 'awaitRemoteWhenNoneExist')
    return found?.flatMap(getContentData).map(({ word }) => word)
  }

  /** Begins another batch of words on this day. */
  startNewCompletionLog(bookId: string): Promise<ChangedSession> {
    return this.#changeSession('start_new_learning_session', { book_id: bookId })
  }

  /**
   * Ends the open session. The backend then works out its figures, so all answers have to be there first.
   *
   * @param finishedAt of a day that is reported late; there may be an open session of today.
   */
  async finishCompletionLog(bookId: string, finishedAt?: string): Promise<ChangedSession> {
    if (!(await this.#sendAll())) return 'later'
    return this.#changeSession('finish_current_learning_session', {
      book_id: bookId,
      words_list: null,
      ...(finishedAt && { finished_at: finishedAt }),
    })
  }

  /**
   * Has words learned anew.
   *
   * @param operationId of a reset whose answer got lost: it is not done twice.
   * @returns how many words it was, or nothing when it couldn't be done.
   */
  async resetGlossaryBookProgress(
    fromStatuses: ReadonlySet<Exclude<LearningStatus, 'unseen'>>,
    bookId: string,
    words: readonly string[],
    operationId: string = crypto.randomUUID(),
  ): Promise<number | undefined> {
    if (words.length === 0 || fromStatuses.size === 0) return 0
    if (!(await this.#sendAll())) return undefined
    const answer = await this.procedures.rpc('reset_current_glossary_book_progress', {
      p_user_glossary_book_id: bookId,
      p_words: words,
      p_from_statuses: [...fromStatuses],
      p_operation_id: operationId,
    })
    const count = answer.ok ? Number(answer.value ?? Number.NaN) : Number.NaN
    return Number.isInteger(count) ? count : undefined
  }

  /** The learner's totals; all of them 0 for a new one. Nothing when they can't be had. */
  async getUserLearningSummary(policy: 'localOnly' | 'awaitRemote'): Promise<UserLearningSummary | undefined> {
    const found = await this.repository.get(UserLearningSummary, { where: { userId: this.userId } }, { policy })
    if (!found.ok) return undefined
    return found.value[0] ?? (policy === 'awaitRemote' ? emptySummary : undefined)
  }

  /** Brings this phone up to date with what the learner did on others. False when that couldn't be done. */
  async fetchUserWordLearningData(): Promise<boolean> {
    const { userId } = this
    const isDone = await this.repository.refreshAll([await this.#askForChangedStatuses(), ...this.#recordsOfToday])
    const newest = await this.#getNewestStatus()
    if (isDone && newest.ok && userId === this.userId)
      this.preferences.set(newLearnerKey + userId, String(newest.value.length === 0))
    // Nobody reads old answers here, and a year of them would be fifty thousand. A traveller's today may begin yesterday.
    const isOld = { lt: new Date(startOfDay(this.clock.now(), -2)).toISOString() }
    await this.repository.dropLocalData(UserWordLearningLog, { where: { learningAt: isOld } })
    return isDone
  }

  /**
   * Fetches everything anew, and other records with it: all or nothing. False when that couldn't be done; what was here is
   * still here.
   */
  fetchAllAnew(others: readonly Question[]): Promise<boolean> {
    const statuses = { model: UserWordLearningStatus, query: { where: { userId: this.userId } } }
    return this.repository.refreshAll([...others, statuses, ...this.#recordsOfToday])
  }

  /** So that the backend can work something out. */
  async #sendAll(): Promise<boolean> {
    return (await this.repository.waitForPendingWrites()) && this.answers.send()
  }

  async #read<Model extends PulledModel>(
    model: Model,
    query: Query<RecordOf<Model>>,
    policy: RepositoryPolicy = 'localOnly',
  ): Promise<readonly RecordOf<Model>[] | undefined> {
    const found = await this.repository.get(model, query, { policy })
    return found.ok ? found.value : undefined
  }

  #getNewestStatus(time: 'updatedAt' | 'syncedAt' = 'updatedAt') {
    const where = { userId: this.userId }
    return this.repository.get(UserWordLearningStatus, { where, orderBy: { [time]: 'desc' }, limit: 1 })
  }

  /** For those that have changed since the last time. */
  async #askForChangedStatuses(): Promise<Question> {
    const newest = await this.#getNewestStatus('syncedAt')
    const syncedAt = newSince(newest.ok ? newest.value[0]?.syncedAt : undefined)
    return { model: UserWordLearningStatus, query: { where: { userId: this.userId, syncedAt } } }
  }

  /** Today's answers, with the last ones of the evening if it went on past midnight, and the sessions that they may belong to. */
  get #recordsOfToday(): readonly Question[] {
    const where = { userId: this.userId }
    const { gte, lt } = this.#today
    const learningAt = { gte: new Date(Date.parse(gte) - longestPauseMs).toISOString(), lt }
    return [
      { model: UserWordLearningLog, query: { where: { ...where, learningAt } } },
      { model: UserWordLearningCompletionLog, query: { where: { ...where, createdAt: this.#sinceYesterday } } },
    ]
  }

  /** The learner's calendar day, clock changes included. */
  get #today() {
    const now = this.clock.now()
    return { gte: new Date(startOfDay(now)).toISOString(), lt: new Date(endOfDay(now)).toISOString() }
  }

  get #sinceYesterday() {
    return { ...this.#today, gte: new Date(startOfDay(this.clock.now(), -1)).toISOString() }
  }

  async #changeSession(procedure: string, parameters: Readonly<Record<string, unknown>>): Promise<ChangedSession> {
    const answer = await this.procedures.rpc(procedure, parameters)
    if (!answer.ok && answer.error.kind === 'unreached') return 'later'
    const [row] = answer.ok && Array.isArray(answer.value) ? answer.value : []
    const id = isJsonObject(row) ? String(row.id) : undefined
    logInfo(id ? `${procedure}: response_received=true` : `${procedure}: 未找到正在进行的会话。`)
    if (!id) return 'missing'
    const found = await this.repository.get(UserWordLearningCompletionLog, { where: { id } }, { policy: 'awaitRemote' })
    return (found.ok && found.value[0]) || 'missing'
  }
}

const emptySummary: UserLearningSummary = {
  userId: '',
  totalLearningSeconds: 0,
  todayLearningSeconds: 0,
  totalLearningDays: 0,
  masteredWordsCount: 0,
  consecutiveCheckinDays: 0,
  totalCheckinDays: 0,
  lastCheckinDate: null,
  checkinCalendar: null,
  updatedAt: new Date(0).toISOString(),
}

/** The days in a calendar of the backend: each a plain day, or a moment that falls on one here. */
export function getCheckedDays(calendar: string | null): ReadonlySet<string> {
  const json = parseJson(calendar ?? '')
  const days = (Array.isArray(json) ? json : []).map(String).map((text) => {
    if (!text.includes('T')) return text
    const time = Date.parse(text)
    return Number.isNaN(time) ? '' : dayOf(time)
  })
  return new Set(days.filter(Boolean))
}
