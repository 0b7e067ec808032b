import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { addToDays, addToStats } from './addWaitingStudy'
import type { DailyStudy } from './DailyStudy'
import { DailyStudyDurationLoaderService } from './DailyStudyDurationLoaderService'
import { StudyGoal } from './StudyGoal'
import { StudyOverview } from './StudyOverview'
import { StudyReports } from './StudyReports'
import { StudyRepository } from './StudyRepository'
import type { StudyStats } from './StudyStats'

interface State {
  /** "opening": nothing is there yet. Later on, only the days come and go. */
  readonly status: 'opening' | 'loading' | 'ready' | 'failed'
  /** All days with study, the first one first. */
  readonly days: readonly DailyStudy[]
  /** Null while nobody has told them. */
  readonly stats: StudyStats | null
  readonly studiedTodayMs: number | null
}

const countReached = (days: readonly DailyStudy[] | null) =>
  days?.filter(({ isCheckinSuccess }) => isCheckinSuccess).length ?? 0

/**
 * All that the learner has studied, for one page, with what the server doesn't know of yet. Without a network, the totals are
 * those of the `StudyOverview`, and the days aren't known.
 */
export class StudyStatistics extends Store<State> {
  static open = ({ get }: Services) =>
    new StudyStatistics(
      get(StudyRepository),
      get(DailyStudyDurationLoaderService),
      get(StudyReports),
      get(StudyGoal),
      get(StudyOverview),
    )

  #turn = 0

  constructor(
    private readonly repository: Pick<StudyRepository, 'today' | 'getStats'>,
    private readonly loader: Pick<DailyStudyDurationLoaderService, 'load'>,
    private readonly reports: Pick<StudyReports, 'getWaiting' | 'questions'>,
    private readonly goal: { readonly state: { readonly minutes: number } },
    private readonly overview: Pick<StudyOverview, 'state'>,
  ) {
    super({ status: 'opening', days: [], stats: null, studiedTodayMs: null })
  }

  async load(): Promise<void> {
    const turn = ++this.#turn
    if (this.state.status !== 'opening') this.update({ status: 'loading' })
    const { stats, days, waiting } = await this.reports.questions.ask(async () => {
      const [stats, days] = await Promise.all([this.repository.getStats(), this.loader.load()])
      return { stats, days, waiting: await this.reports.getWaiting() }
    })
    if (turn !== this.#turn) return // a newer question is on its way
    const all = days && addToDays(days, waiting, this.goal.state.minutes)
    const reached = countReached(all) - countReached(days)
    const { stats: lastStats = null, today: lastDay } = this.overview.state
    const today = all ? all.find(({ date }) => date === this.repository.today) : lastStats && lastDay
    this.update({
      status: all ? 'ready' : 'failed',
      days: all ?? [],
      stats: stats ? addToStats(stats, waiting, reached) : (this.state.stats ?? lastStats),
      studiedTodayMs: today === null ? null : (today?.studyDurationMs ?? 0),
    })
  }
}
