import { number, string } from 'valibot'
import { logError } from '#/base/log'
import { type Outcome, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { maybe, wholeNumber } from '#/base/schema'
import { HostedTables } from '#/data/hosted/HostedTables'
import { type HostedFailure, SupabaseService } from '#/data/hosted/SupabaseService'
import type { Query } from '#/data/synced/Query'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** What a learner has typed on one day. The means are those of the day's words. */
export type TypingDailyStatistics = RecordOf<typeof TypingDailyStatistics>
export const TypingDailyStatistics = new PulledModel(
  'TypingDailyStatistics',
  'typing_daily_statistics',
  {
    /** Such as "2027-01-31". */
    practiceDate: string(),
    wordsPracticed: wholeNumber,
    totalErrors: wholeNumber,
    avgWpm: maybe(number()),
    avgAccuracy: maybe(number()),
  },
  { key: 'practiceDate' },
)

/** How a learner fares with one word. */
export type TypingWordMistake = RecordOf<typeof TypingWordMistake>
export const TypingWordMistake = new PulledModel(
  'TypingWordMistake',
  'typing_word_mistakes',
  { word: string(), totalPractices: wholeNumber, totalErrors: wholeNumber, lastPracticedAt: string() },
  { key: 'word' },
)

const mostMistakes = 50

/** The learner's typing as the hosted backend sums it up. */
export class TypingStatisticsRepository {
  static make = ({ get }: Services) => new TypingStatisticsRepository(get(SupabaseService))

  readonly #tables: HostedTables

  constructor(private readonly supabase: Pick<SupabaseService, 'ask'>) {
    this.#tables = new HostedTables(supabase)
  }

  /** All days with practice, the oldest first. */
  getDays() {
    return this.#read(TypingDailyStatistics, { orderBy: { practiceDate: 'asc' } })
  }

  /** The words with the most mistakes, the worst first; of equals the one that was typed last. */
  getMistakes() {
    return this.#read(TypingWordMistake, {
      where: { totalErrors: { gt: 0 } },
      orderBy: { totalErrors: 'desc', lastPracticedAt: 'desc' },
      limit: mostMistakes,
    })
  }

  async deleteMistake(word: string): Promise<boolean> {
    const answer = await this.supabase.ask((client) => client.from('typing_word_mistakes').delete().eq('word', word))
    return answer.ok
  }

  async #read<Model extends PulledModel>(
    model: Model,
    query: Query<RecordOf<Model>>,
  ): Promise<Outcome<readonly RecordOf<Model>[], HostedFailure>> {
    const rows = await this.#tables.select(model, query as Query)
    if (!rows.ok) return rows
    return success(
      rows.value.flatMap((row) => {
        const record = model.fromRemoteRow(row)
        if (!record.ok) logError(`A row of ${model.remoteName} is left out: ${record.error}`)
        return record.ok ? [record.value] : []
      }),
    )
  }
}
