import { Clock } from '#/base/Clock'
import { dayOf, startOfDay } from '#/base/dates/calendar'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { TypingRecords } from './TypingRecords'
import {
  type TypingDailyStatistics,
  TypingStatisticsRepository,
  type TypingWordMistake,
} from './TypingStatisticsRepository'

export interface OverallTypingStatistics {
  readonly totalWords: number
  readonly avgWpm: number
  readonly avgAccuracy: number
  readonly daysPracticed: number
}

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly mistakes: readonly TypingWordMistake[]
  /** Those of the heat map, the oldest first. */
  readonly days: readonly TypingDailyStatistics[]
  /** Those of the trends. */
  readonly latestDays: readonly TypingDailyStatistics[]
  /** Null before the first practice. */
  readonly overall: OverallTypingStatistics | null
}

/** What the learner has typed so far. Made anew by each page that shows it. */
export class TypingHistory extends Store<State> {
  static open = ({ get }: Services) =>
    new TypingHistory(get(TypingStatisticsRepository), get(TypingRecords), get(SupabaseService).learner, get(Clock))

  constructor(
    private readonly repository: Pick<TypingStatisticsRepository, 'getDays' | 'getMistakes' | 'deleteMistake'>,
    private readonly records: Pick<TypingRecords, 'send'>,
    private readonly learner: { readonly userId: string | undefined },
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    super({ status: 'loading', mistakes: [], days: [], latestDays: [], overall: null })
  }

  async load(): Promise<void> {
    if (!this.learner.userId) return this.update({ status: 'ready' }) // nobody has practised here yet
    this.update({ status: 'loading' })
    await this.records.send() // what was typed a moment ago belongs to it
    const [mistakes, days] = await Promise.all([this.repository.getMistakes(), this.repository.getDays()])
    if (!mistakes.ok || !days.ok) return this.update({ status: 'failed' })
    const since = (daysAgo: number) => {
      const first = dayOf(startOfDay(this.clock.now(), -daysAgo))
      return days.value.filter(({ practiceDate }) => practiceDate >= first)
    }
    this.update({
      status: 'ready',
      mistakes: mistakes.value,
      days: since(90),
      latestDays: since(30),
      overall: sumUp(days.value),
    })
  }

  /** False when the backend still has it. */
  async deleteMistake(word: string): Promise<boolean> {
    const isDeleted = await this.repository.deleteMistake(word)
    if (isDeleted) this.update({ mistakes: this.state.mistakes.filter((mistake) => mistake.word !== word) })
    return isDeleted
  }
}

/** Each day counts the same in the means, whatever the number of its words; one without a speed counts in neither. */
function sumUp(days: readonly TypingDailyStatistics[]): OverallTypingStatistics | null {
  if (days.length === 0) return null
  const rated = days.filter(({ avgWpm }) => avgWpm !== null)
  const mean = (value: (day: TypingDailyStatistics) => number | null) =>
    rated.reduce((sum, day) => sum + (value(day) ?? 0), 0) / Math.max(1, rated.length)
  return {
    totalWords: days.reduce((sum, { wordsPracticed }) => sum + wordsPracticed, 0),
    avgWpm: mean(({ avgWpm }) => avgWpm),
    avgAccuracy: mean(({ avgAccuracy }) => avgAccuracy),
    daysPracticed: days.length,
  }
}
