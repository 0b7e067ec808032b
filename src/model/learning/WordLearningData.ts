import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { UserLearningSummary } from '#/data/synced/models/UserLearningSummary'
import type { DailyStudy } from '#/model/studytime/DailyStudy'
import { DailyStudyDurationLoaderService } from '#/model/studytime/DailyStudyDurationLoaderService'
import { getCheckedDays, getContentData, UserWordLearningRepository } from './UserWordLearningRepository'
import type { AnswerNote } from './WordAnswers'

interface State {
  /** Of the calendar's days. */
  readonly status: 'loading' | 'ready' | 'failed'
  readonly days: readonly DailyStudy[]
  /** Null until it is known. */
  readonly summary: UserLearningSummary | null
  /** The learner's own days on which the words of the day were finished. */
  readonly checkinDates: ReadonlySet<string>
}

const secondsOf = (logs: readonly AnswerNote[]) =>
  Math.round(logs.reduce((sum, { responseTimeMs }) => sum + (responseTimeMs ?? 0), 0) / 1000)

/** How much the learner has learned, for one page. What the backend hasn't counted yet is added here. */
export class WordLearningData extends Store<State> {
  static open = ({ get }: Services) =>
    new WordLearningData(get(UserWordLearningRepository), get(DailyStudyDurationLoaderService))

  #turn = 0

  constructor(
    private readonly repository: Pick<
      UserWordLearningRepository,
      'getUserLearningSummary' | 'getTodayLearningLogs' | 'getTodayCompletionLogs'
    >,
    private readonly loader: Pick<DailyStudyDurationLoaderService, 'load'>,
  ) {
    super({ status: 'loading', days: [], summary: null, checkinDates: new Set() })
  }

  /** False when not all of it can be had. */
  async load({ forceRefresh = false } = {}): Promise<boolean> {
    const [hasDays, hasSummary] = await Promise.all([this.loadDays(), this.#loadSummary(forceRefresh)])
    return hasDays && hasSummary
  }

  async loadDays(): Promise<boolean> {
    const turn = ++this.#turn
    this.update({ status: 'loading' })
    const days = await this.loader.load()
    // Else a newer question is on its way.
    if (turn === this.#turn) this.update({ status: days ? 'ready' : 'failed', days: days ?? [] })
    return days !== null
  }

  async #loadSummary(forceRefresh: boolean): Promise<boolean> {
    const [summary, logs, sessions] = await Promise.all([
      this.repository.getUserLearningSummary({ forceRefresh }),
      this.repository.getTodayLearningLogs(),
      this.repository.getTodayCompletionLogs(),
    ])
    if (!summary || !logs || !sessions) return false
    const finished = sessions.filter(({ status }) => status === 'DONE')
    const counted = new Set(finished.flatMap((session) => getContentData(session).map(({ word }) => word)))
    const uncounted = logs.filter(({ word }) => !counted.has(word))
    this.update({
      summary: {
        ...summary,
        todayLearningSeconds: secondsOf(logs),
        totalLearningSeconds: summary.totalLearningSeconds + secondsOf(uncounted),
      },
      checkinDates: getCheckedDays(summary.checkinCalendar),
    })
    return true
  }
}
