import { type InferOutput, nullish, number, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { logError, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { keptTime, maybe, record, wholeNumber } from '#/base/schema'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import type { Outbox } from '#/data/outbox/Outbox'
import { Outboxes } from '#/data/outbox/Outboxes'
import type { TypingStatistics } from './TypingStatistics'
import type { TypingAttemptEvidence } from './WordTypingController'

/** One finished word, as the hosted backend keeps it. Time, speed and accuracy are those of the run up to then. */
type TypingPracticeRecord = InferOutput<typeof typingPracticeRecordSchema>
const typingPracticeRecordSchema = record({
  id: string(),
  /** Null before the device got its first account. */
  user_id: maybe(string()),
  user_glossary_book_id: maybe(string()),
  word: string(),
  input_time_ms: wholeNumber,
  error_count: nullish(wholeNumber, 0),
  wpm: number(),
  accuracy: number(),
  practiced_at: keptTime,
})

/** Keeps the finished words until the hosted backend has them. */
export class TypingRecords {
  static make = ({ get }: Services) => new TypingRecords(get(Outboxes), get(SupabaseService), get(Clock))

  readonly #outbox: Outbox<TypingPracticeRecord>

  constructor(
    outboxes: Pick<Outboxes, 'open'>,
    private readonly supabase: Pick<SupabaseService, 'ask' | 'learner'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    this.#outbox = outboxes.open({
      key: 'typing_records_queue',
      schema: typingPracticeRecordSchema,
      getOwner: ({ user_id }) => user_id,
      getLearner: () => supabase.learner.userId,
      deliver: (records, userId) => this.#deliver(records, userId),
      partSize: 100,
    })
  }

  async add({ word, errorCount }: TypingAttemptEvidence, statistics: TypingStatistics, bookId: string | null = null) {
    const record: TypingPracticeRecord = {
      id: crypto.randomUUID(),
      user_id: this.supabase.learner.userId ?? null,
      user_glossary_book_id: bookId,
      word,
      input_time_ms: statistics.practiceTimeInSeconds * 1000,
      error_count: errorCount,
      wpm: statistics.wpm,
      accuracy: statistics.accuracy,
      practiced_at: new Date(this.clock.now()).toISOString(),
    }
    if (!(await this.#outbox.add(record))) logError('There is no room for the practised words')
  }

  /** Sends those of the present learner. What can't be sent now waits for the next time. */
  send(): Promise<boolean> {
    return this.#outbox.send()
  }

  async #deliver(records: readonly TypingPracticeRecord[], user_id: string) {
    const rows = records.map((record) => ({ ...record, user_id }))
    const answer = await this.supabase.ask((client) =>
      // An answer may have got lost on its way: the backend passes over those that it has.
      client.from('typing_practice_records').upsert(rows, { ignoreDuplicates: true }),
    )
    if (answer.ok) return 'taken'
    logWarning(`The practice of ${records.length} words isn't sent: ${answer.error.message}`)
    return answer.error.kind
  }
}
