import { dayOf, startOfDay } from '#/base/dates/calendar'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import type { UserLearningSummary } from '#/data/synced/models/UserLearningSummary'
import type { DailyStudy } from '#/model/studytime/DailyStudy'
import { DailyStudyDurationLoaderService } from '#/model/studytime/DailyStudyDurationLoaderService'
import { StudyReports } from '#/model/studytime/StudyReports'
import { getAnswersOfToday, startOf } from './currentSession'
import { FinishedDays } from './FinishedDays'
import { getCheckedDays, UserWordLearningRepository } from './UserWordLearningRepository'

interface State {
  /** Of the calendar's days. */
  readonly status: 'loading' | 'ready' | 'failed'
  readonly days: readonly DailyStudy[]
  /** Null until it is known. */
  readonly summary: UserLearningSummary | null
  /** The learner's own days on which the words of the day were finished. */
  readonly checkinDates: ReadonlySet<string>
}

/** How many days in a row up to today. Today breaks none while it lasts. */
function countInARow(days: ReadonlySet<string>, now: number): number {
  const first = days.has(dayOf(now)) ? 0 : 1
  let count = 0
  while (days.has(dayOf(startOfDay(now, -first - count)))) count++
  return count
}

/** How much the learner has learned, for one page. What the backend hasn't counted yet is added here. */
export class LearningStatistics extends Store<State> {
  static open = ({ get }: Services) =>
    new LearningStatistics(
      get(UserWordLearningRepository),
      get(FinishedDays),
      get(DailyStudyDurationLoaderService),
      get(StudyReports),
    )

  #turn = 0

  constructor(
    private readonly repository: Pick<
      UserWordLearningRepository,
      'getUserLearningSummary' | 'getLatestDays' | 'countNewlyMastered'
    >,
    private readonly finishedDays: Pick<FinishedDays, 'getWaiting'>,
    private readonly loader: Pick<DailyStudyDurationLoaderService, 'load'>,
    private readonly reports: Pick<StudyReports, 'subscribe'>,
  ) {
    super({ status: 'loading', days: [], summary: null, checkinDates: new Set() })
  }

  /** False when not all of it can be had. */
  async load(): Promise<boolean> {
    const [hasDays, hasSummary] = await Promise.all([this.loadDays(), this.#loadSummary()])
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
    return this.reports.subscribe(() => void this.load())
  }

  /** The last figures, and those of the backend as soon as they are here. */
  async #loadSummary(): Promise<boolean> {
    if (!this.state.summary) await this.#show(await this.repository.getUserLearningSummary('localOnly'))
    return this.#show(await this.repository.getUserLearningSummary('awaitRemote'))
  }

  async #show(summary: UserLearningSummary | undefined): Promise<boolean> {
    const [latest, finished, newlyMastered] = await Promise.all([
      this.repository.getLatestDays(),
      this.finishedDays.getWaiting(),
      this.repository.countNewlyMastered(),
    ])
    if (!summary || !latest) return false
    const days = { ...latest, finishedAt: finished.map(({ at }) => at) }
    const checkinDates = new Set([
      ...getCheckedDays(summary.checkinCalendar),
      ...days.sessions.flatMap((session) => (session.status === 'DONE' ? dayOf(startOf(session)) : [])),
      ...finished.map(({ day }) => day),
    ])
    const answers = getAnswersOfToday(days)
    const answersMs = answers.reduce((sum, { responseTimeMs }) => sum + (responseTimeMs ?? 0), 0)
    // Of today the backend has counted the finished sessions. This device may lack answers that were given on another one.
    const countedSeconds = summary.lastCheckinDate === dayOf(days.now) ? summary.todayLearningSeconds : 0
    const todayLearningSeconds = Math.max(Math.round(answersMs / 1000), countedSeconds)
    // It tells when the backend last heard of something that was learned.
    const isTodayCounted = summary.totalLearningDays > 0 && dayOf(Date.parse(summary.updatedAt)) === dayOf(days.now)
    this.update({
      summary: {
        ...summary,
        totalLearningDays: summary.totalLearningDays + Number(answers.length > 0 && !isTodayCounted),
        masteredWordsCount: summary.masteredWordsCount + newlyMastered,
        todayLearningSeconds,
        totalLearningSeconds: summary.totalLearningSeconds + todayLearningSeconds - countedSeconds,
        totalCheckinDays: checkinDates.size,
        consecutiveCheckinDays: countInARow(checkinDates, days.now),
      },
      checkinDates,
    })
    return true
  }
}
