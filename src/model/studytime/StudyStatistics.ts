import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { DailyStudy } from './DailyStudy'
import { DailyStudyDurationLoaderService } from './DailyStudyDurationLoaderService'
import { StudyRepository } from './StudyRepository'
import type { StudyStats } from './StudyStats'

interface State {
  /** "opening": nothing is there yet. Later on, only the days come and go. */
  readonly status: 'opening' | 'loading' | 'ready' | 'failed'
  /** All days with study, the first one first. */
  readonly days: readonly DailyStudy[]
  /** Null while the server hasn't told them. */
  readonly stats: StudyStats | null
}

/** All that the learner has studied, for one page. */
export class StudyStatistics extends Store<State> {
  static open = ({ get }: Services) => new StudyStatistics(get(StudyRepository), get(DailyStudyDurationLoaderService))

  #turn = 0

  constructor(
    private readonly repository: Pick<StudyRepository, 'getStats'>,
    private readonly loader: Pick<DailyStudyDurationLoaderService, 'load'>,
  ) {
    super({ status: 'opening', days: [], stats: null })
  }

  async load(): Promise<void> {
    const turn = ++this.#turn
    if (this.state.status !== 'opening') this.update({ status: 'loading' })
    const [stats, days] = await Promise.all([this.repository.getStats(), this.loader.load()])
    if (turn !== this.#turn) return // a newer question is on its way
    this.update({ status: days ? 'ready' : 'failed', days: days ?? [], stats: stats ?? this.state.stats })
  }
}
