import { nullish, parse, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { dayOf, endOfDay, getCalendarWeek, startOfDay } from '#/base/dates/calendar'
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
import { RepositoryService } from '#/data/synced/RepositoryService'
import { Preferences } from '#/platform/Preferences'
import type { LearningStatus } from './LearningStatus'

/** What the backend was still writing when it answered the last time. */
const overlapMs = 10 * 60 * 1000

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
    new UserWordLearningRepository(get(RepositoryService), get(SupabaseDataSource), get(Clock), get(Preferences))

  constructor(
    private readonly repository: RepositoryService,
    private readonly procedures: Pick<SupabaseDataSource, 'rpc'>,
    private readonly clock: Pick<Clock, 'now'>,
    private readonly preferences: Pick<Preferences, 'get' | 'set'>,
  ) {}

  get userId(): string {
    return this.repository.userId
  }

  /**
   * Two phones may each have begun a word: the newer status of it comes later.
   *
   * @param policy "awaitRemote" fetches what has changed since the last time.
   */
  async getAllLearningStatuses(
    policy: 'localOnly' | 'awaitRemote' = 'localOnly',
  ): Promise<readonly UserWordLearningStatus[]> {
    const where = { userId: this.userId }
    if (policy === 'awaitRemote') await this.repository.refreshAll([await this.#askForChangedStatuses()])
    const found = await this.repository.get(UserWordLearningStatus, { where, orderBy: { updatedAt: 'asc' } })
    return found.ok ? found.value : []
  }

  /**
   * Whether this phone knows how far the learner is. As long as it doesn't, every word looks new, and an answer would replace
   * what was learned on another phone.
   */
  async knowsProgress(): Promise<boolean> {
    const newest = await this.#getNewestStatus()
    return newest.ok && (newest.value.length > 0 || this.preferences.get(newLearnerKey + this.userId) === 'true')
  }

  /** That of a new word is kept with the first answer. Nothing when nobody can tell here whether the word is new. */
  async getOrCreateWordLearningStatus(word: string): Promise<UserWordLearningStatus | undefined> {
    const { userId } = this
    const query = { where: { userId, word }, orderBy: { updatedAt: 'desc' }, limit: 1 } as const
    const found = await this.repository.get(UserWordLearningStatus, query)
    if (!found.ok) return undefined
    const isNew = found.value.length === 0 && (await this.knowsProgress())
    return isNew ? UserWordLearningStatus.create({ userId, word }, this.clock) : found.value[0]
  }

  /** Keeps what an answer has made of a word, and the answer itself. False when the phone can't keep them. */
  async saveAnswer(
    status: UserWordLearningStatus,
    answer: Pick<
      UserWordLearningLog,
      'learningResult' | 'learningType' | 'responseTimeMs' | 'statusBefore' | 'userGlossaryBookId'
    >,
  ): Promise<boolean> {
    const { userId, word, learningStatus: statusAfter } = status
    const log = UserWordLearningLog.create({ ...answer, userId, word, statusAfter }, this.clock)
    return (
      (await this.repository.keep(UserWordLearningStatus, status)) && this.repository.keep(UserWordLearningLog, log)
    )
  }

  /** Today's answers, for one book or for all, the first ones first. */
  async getTodayLearningLogs(userGlossaryBookId?: string): Promise<readonly UserWordLearningLog[]> {
    const where = { userId: this.userId, ...(userGlossaryBookId && { userGlossaryBookId }), learningAt: this.#today }
    const found = await this.repository.get(UserWordLearningLog, { where, orderBy: { learningAt: 'asc' } })
    return found.ok ? found.value : []
  }

  /** Today's sessions, with one book or with all: also one that began yesterday and was finished after midnight. */
  async getTodayCompletionLogs(userGlossaryBookId?: string): Promise<readonly UserWordLearningCompletionLog[]> {
    const book = userGlossaryBookId && { userGlossaryBookId }
    const where = { userId: this.userId, ...book, createdAt: this.#sinceYesterday }
    const found = await this.repository.get(UserWordLearningCompletionLog, { where, orderBy: { createdAt: 'asc' } })
    const midnight = startOfDay(this.clock.now())
    return (found.ok ? found.value : []).filter(
      ({ createdAt, endTime }) => Date.parse(createdAt) >= midnight || Date.parse(endTime ?? '') >= midnight,
    )
  }

  /** The words of a session. */
  async getSessionWords(id: string): Promise<readonly string[]> {
    const query = { where: { id } }
    const found = await this.repository.get(UserWordLearningCompletionLog, query, {
      policy: 'awaitRemoteWhenNoneExist',
    })
    return (found.ok ? found.value : []).flatMap(getContentData).map(({ word }) => word)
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
    if (!(await this.repository.waitForPendingWrites())) return 'later'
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
    if (!(await this.repository.waitForPendingWrites())) return undefined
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
  async getUserLearningSummary({ forceRefresh = false } = {}): Promise<UserLearningSummary | undefined> {
    const where = { userId: this.userId }
    const found = await this.repository.getWithCacheFirstAndBackgroundSync(
      UserLearningSummary,
      { where },
      { forceRefresh },
    )
    return found.ok ? (found.value[0] ?? emptySummary) : undefined
  }

  /** The days of this week on which a session was finished, from 0 for Sunday to 6. Nothing when they can't be had. */
  async getCheckedDaysInCurrentWeekByCompletionLogs(): Promise<readonly number[] | undefined> {
    const summary = await this.getUserLearningSummary({ forceRefresh: true })
    if (!summary) return undefined
    const days = getCheckedDays(summary.checkinCalendar)
    return getCalendarWeek(this.clock.now()).flatMap((day, weekday) => (days.has(dayOf(day)) ? weekday : []))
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

  #getNewestStatus(time: 'updatedAt' | 'syncedAt' = 'updatedAt') {
    const where = { userId: this.userId }
    return this.repository.get(UserWordLearningStatus, { where, orderBy: { [time]: 'desc' }, limit: 1 })
  }

  /** For those that have changed since the last time. */
  async #askForChangedStatuses(): Promise<Question> {
    const where = { userId: this.userId }
    const newest = await this.#getNewestStatus('syncedAt')
    const since = newest.ok ? Date.parse(newest.value[0]?.syncedAt ?? '') : Number.NaN
    const changed = since ? { ...where, syncedAt: { gt: new Date(since - overlapMs).toISOString() } } : where
    return { model: UserWordLearningStatus, query: { where: changed } }
  }

  /** Today's answers, and the sessions that they may belong to. */
  get #recordsOfToday(): readonly Question[] {
    const where = { userId: this.userId }
    return [
      { model: UserWordLearningLog, query: { where: { ...where, learningAt: this.#today } } },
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
