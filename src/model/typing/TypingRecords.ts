import { type InferOutput, nullish, number, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { logError, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { maybe, read, readableOnes, record, wholeNumber } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { Preferences } from '#/platform/Preferences'
import type { TypingStatistics } from './TypingStatistics'
import type { TypingAttemptEvidence } from './WordTypingController'

const queueKey = 'typing_records_queue'

/** One finished word, as the hosted backend keeps it. Time, speed and accuracy are those of the run up to then. */
type TypingPracticeRecord = InferOutput<typeof typingPracticeRecordSchema>
const typingPracticeRecordSchema = record({
  id: string(),
  /** Null before the device got its first account, whose it then becomes. */
  user_id: maybe(string()),
  user_glossary_book_id: maybe(string()),
  word: string(),
  input_time_ms: wholeNumber,
  error_count: nullish(wholeNumber, 0),
  wpm: number(),
  accuracy: number(),
  practiced_at: string(),
})

/** Keeps the finished words until the hosted backend has them. */
export class TypingRecords {
  static make = ({ get }: Services) => new TypingRecords(get(Preferences), get(SupabaseService), get(Clock))

  readonly #inTurn = inTurn()

  constructor(
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson' | 'remove'>,
    private readonly supabase: Pick<SupabaseService, 'ask' | 'learner'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  add({ word, errorCount }: TypingAttemptEvidence, statistics: TypingStatistics, bookId: string | null = null) {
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
    this.#write([...this.#read(), record])
  }

  /** Sends those of the present learner. What can't be sent now waits for the next time. */
  send(): Promise<void> {
    return this.#inTurn(async () => {
      const { userId } = this.supabase.learner
      if (!userId) return
      const records = this.#read().filter(({ user_id }) => user_id === userId)
      if (records.length === 0 || (await this.#insert(records)) !== 'refused') return
      // One that the backend never takes must not hold up the others.
      for (const record of records)
        if ((await this.#insert([record])) === 'refused') {
          logError(`The backend refuses the practice of "${record.word}"`)
          this.#remove([record])
        }
    })
  }

  async #insert(records: readonly TypingPracticeRecord[]) {
    const answer = await this.supabase.ask((client) =>
      // An answer may have got lost on its way: the backend passes over those that it has.
      client.from('typing_practice_records').upsert([...records], { ignoreDuplicates: true }),
    )
    if (answer.ok) this.#remove(records)
    else logWarning(`The practice of ${records.length} words isn't sent: ${answer.error.message}`)
    return answer.ok ? 'taken' : answer.error.kind
  }

  #remove(records: readonly TypingPracticeRecord[]) {
    const ids = new Set(records.map(({ id }) => id))
    this.#write(this.#read().filter(({ id }) => !ids.has(id)))
  }

  #read(): readonly TypingPracticeRecord[] {
    const { userId = null } = this.supabase.learner
    const queue = read(readableOnes(typingPracticeRecordSchema), this.preferences.getJson(queueKey))
    return queue.ok ? queue.value.map((record) => ({ ...record, user_id: record.user_id ?? userId })) : []
  }

  #write(queue: readonly TypingPracticeRecord[]) {
    if (queue.length === 0) this.preferences.remove(queueKey)
    else if (!this.preferences.setJson(queueKey, queue)) logError('There is no room for the practised words')
  }
}
