import { string } from 'valibot'
import { dayOf } from '#/base/dates/calendar'
import type { Services } from '#/base/Services'
import { maybe, wholeNumber } from '#/base/schema'
import { HostedTables } from '#/data/hosted/HostedTables'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { PulledModel } from '#/data/synced/SyncedModel'
import type { DailyStudy } from './DailyStudy'
import { mergeDailyStudiesWithLegacyWordDurations } from './mergeDailyStudiesWithLegacyWordDurations'
import { StudyRepository } from './StudyRepository'

/** A learning session without its words: those of a year are megabytes. */
const learningSession = new PulledModel('LearningSession', 'user_word_learning_completion_log', {
  id: string(),
  learningDuration: wholeNumber,
  startTime: maybe(string()),
})

/** Older than the app. */
const firstDay = '2020-01-01'

/** Gives all days on which the learner has studied, also those before study sessions were counted. */
export class DailyStudyDurationLoaderService {
  static make = ({ get }: Services) =>
    new DailyStudyDurationLoaderService(get(StudyRepository), new HostedTables(get(SupabaseService)))

  constructor(
    private readonly studies: Pick<StudyRepository, 'today' | 'getDaily'>,
    private readonly hosted: Pick<HostedTables, 'select'>,
  ) {}

  /** The first day first; null when the server doesn't answer. */
  async load(): Promise<readonly DailyStudy[] | null> {
    const wordDurations = this.#wordDurations()
    const days = await this.studies.getDaily(firstDay, this.studies.today)
    return days && mergeDailyStudiesWithLegacyWordDurations(days, await wordDurations) // without days, nobody waits
  }

  /** How long the learner was busy with the words of a day, as the sessions that began on it tell. Without them the rest counts. */
  async #wordDurations(): Promise<Readonly<Record<string, number>>> {
    const found = await this.hosted.select(learningSession, { where: { status: 'DONE' } })
    const durations: Record<string, number> = {}
    for (const row of found.ok ? found.value : []) {
      const session = learningSession.fromRemoteRow(row)
      if (!session.ok) continue
      const { startTime, learningDuration } = session.value
      const startMs = Date.parse(startTime ?? '')
      if (Number.isNaN(startMs) || learningDuration <= 0) continue
      const date = dayOf(startMs)
      durations[date] = (durations[date] ?? 0) + learningDuration
    }
    return durations
  }
}
