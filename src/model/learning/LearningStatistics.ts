import { dayOf } from '#/base/dates/calendar'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import type { UserLearningSummary } from '#/data/synced/models/UserLearningSummary'
import type { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import type { DailyStudy } from '#/model/studytime/DailyStudy'
import { DailyStudyDurationLoaderService } from '#/model/studytime/DailyStudyDurationLoaderService'
import { StudyReports } from '#/model/studytime/StudyReports'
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
export class LearningStatistics extends Store<State> {
  static open = ({ get }: Services) =>
    new LearningStatistics(get(UserWordLearningRepository), get(DailyStudyDurationLoaderService), get(StudyReports))

  #turn = 0

  constructor(
    private readonly repository: Pick<
      UserWordLearningRepository,
      'getUserLearningSummary' | 'getTodayLearningLogs' | 'getTodayCompletionLogs'
    >,
    private readonly loader: Pick<DailyStudyDurationLoaderService, 'load'>,
    private readonly reports: Pick<StudyReports, 'subscribe'>,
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
    if (this.state.status === 'failed') this.update({ status: 'loading' })
    const days = await this.loader.load()
    if (turn !== this.#turn) return days !== null // a newer question is on its way
    if (days) this.update({ status: 'ready', days })
    else if (this.state.status === 'loading') this.update({ status: 'failed' })
    return days !== null
  }

  /** Who comes from a lesson may be here before its report is with the server. */
  protected override watched(): Off {
    return this.reports.subscribe(() => void this.load({ forceRefresh: true }))
  }

  async #loadSummary(forceRefresh: boolean): Promise<boolean> {
    const [summary, logs, sessions] = await Promise.all([
      this.repository.getUserLearningSummary({ forceRefresh }),
      this.repository.getTodayLearningLogs(),
      this.repository.getTodayCompletionLogs(),
    ])
    if (!summary || !logs || !sessions) return false
    // The summary lists the end of each session that it has counted. It may be older than the last one.
    const finished = sessions.filter(({ status }) => status === 'DONE')
    const isCounted = ({ endTime }: UserWordLearningCompletionLog) => summary.checkinCalendar?.includes(endTime ?? '')
    if (!forceRefresh && !finished.every(isCounted)) return this.#loadSummary(true)
    const counted = new Set(
      finished
        .filter(isCounted)
        .flatMap(getContentData)
        .map(({ word }) => word),
    )
    const uncounted = logs.filter(({ word }) => !counted.has(word))
    this.update({
      summary: {
        ...summary,
        todayLearningSeconds: secondsOf(logs),
        totalLearningSeconds: summary.totalLearningSeconds + secondsOf(uncounted),
      },
      checkinDates: new Set([
        ...getCheckedDays(summary.checkinCalendar),
        ...finished.map(({ endTime, createdAt }) => dayOf(Date.parse(endTime ?? createdAt))),
      ]),
    })
    return true
  }
}
