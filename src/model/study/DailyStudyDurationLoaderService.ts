import { studyUtcDateKey } from '#/base/dates/studyDays'
import type { Services } from '#/base/Services'
import { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import { RepositoryService } from '#/data/synced/RepositoryService'
import type { DailyStudy } from './DailyStudy'
import { mergeDailyStudiesWithLegacyWordDurations } from './mergeDailyStudiesWithLegacyWordDurations'
import { StudyRepository } from './StudyRepository'

/** Older than the app. */
const firstDay = '2020-01-01'

/** Gives all days on which the learner has studied, also those before study sessions were counted. */
export class DailyStudyDurationLoaderService {
  static make = ({ get }: Services) => new DailyStudyDurationLoaderService(get(StudyRepository), get(RepositoryService))

  constructor(
    private readonly studies: Pick<StudyRepository, 'today' | 'getDaily'>,
    private readonly records: Pick<RepositoryService, 'get' | 'userId'>,
  ) {}

  /** The first day first; null when the server doesn't answer. */
  async load(): Promise<readonly DailyStudy[] | null> {
    const wordDurations = this.#wordDurations()
    const days = await this.studies.getDaily(firstDay, this.studies.today)
    return days && mergeDailyStudiesWithLegacyWordDurations(days, await wordDurations) // without days, nobody waits
  }

  /** How long the learner was busy with the words of a day, as its learning sessions tell. Without them the rest counts. */
  async #wordDurations(): Promise<Readonly<Record<string, number>>> {
    const isDone = { where: { userId: this.records.userId, status: 'DONE' } }
    const logs = await this.records.get(UserWordLearningCompletionLog, isDone, { policy: 'awaitRemote' })
    const durations: Record<string, number> = {}
    for (const { endTime, learningDuration } of logs.ok ? logs.value : []) {
      const endMs = Date.parse(endTime ?? '')
      if (Number.isNaN(endMs) || learningDuration <= 0) continue
      const date = studyUtcDateKey(endMs)
      durations[date] = (durations[date] ?? 0) + learningDuration
    }
    return durations
  }
}
