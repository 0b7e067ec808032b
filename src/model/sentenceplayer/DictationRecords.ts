import { boolean, type InferOutput, nullish, number, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { logError, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { keptTime, list, maybe, record, wholeNumber } from '#/base/schema'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import type { Outbox } from '#/data/outbox/Outbox'
import { Outboxes } from '#/data/outbox/Outboxes'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { listDictatedWords } from './dictatedWords'

/** One sentence that the learner wrote, as the hosted backend keeps it. */
const recordSchema = record({
  id: string(),
  /** Says the same to the backend as the id, in the words of older versions. */
  client_record_id: string(),
  /** Null before the device got its first account. */
  user_id: maybe(string()),
  sentence_id: string(),
  article_id: maybe(string()),
  /** The sentence's folder. */
  collection_id: maybe(string()),
  session_id: maybe(string()),
  started_at: keptTime,
  completed_at: keptTime,
  duration_ms: wholeNumber,
  /** All parts between two spaces. The page with the result counts only those with letters or digits. */
  total_words: wholeNumber,
  correct_words: wholeNumber,
  mistake_words_count: nullish(wholeNumber, 0),
  accuracy: number(),
  is_finished: nullish(boolean(), true),
})

const mistakeSchema = record({
  id: string(),
  client_record_id: string(),
  user_id: maybe(string()),
  sentence_id: string(),
  word: string(),
  /** As it stands in the sentence. */
  expected_word: string(),
  /** Among the parts of the sentence. */
  position: wholeNumber,
  mistake_type: nullish(string(), 'wrong'),
})

type DictationEntry = InferOutput<typeof entrySchema>
const entrySchema = record({ record: recordSchema, mistakes: nullish(list(mistakeSchema), []) })

/** How a sentence was written. */
export interface WrittenSentence {
  readonly sentence: Pick<
    UserSentenceBookSentence,
    'id' | 'sentence' | 'sourceType' | 'sourceId' | 'userSentenceBookId'
  >
  /** Of the letters that were wrong at any time. */
  readonly mistakePositions: ReadonlySet<number>
  readonly practiceSeconds: number
  /** The dictation that it belongs to. */
  readonly runId: string
}

/** Keeps the written sentences until the hosted backend has them. */
export class DictationRecords {
  static make = ({ get }: Services) => new DictationRecords(get(Outboxes), get(SupabaseService), get(Clock))

  readonly #outbox: Outbox<DictationEntry>

  constructor(
    outboxes: Pick<Outboxes, 'open'>,
    private readonly supabase: Pick<SupabaseService, 'ask' | 'learner'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    this.#outbox = outboxes.open({
      key: 'sentence_dictation_records_queue',
      schema: entrySchema,
      getOwner: ({ record }) => record.user_id,
      getLearner: () => supabase.learner.userId,
      deliver: ([entry], userId) => this.#deliver(entry as DictationEntry, userId),
    })
  }

  async add({ sentence, mistakePositions, practiceSeconds, runId }: WrittenSentence) {
    const id = crypto.randomUUID()
    const now = this.clock.now()
    const user_id = this.supabase.learner.userId ?? null
    const words = listDictatedWords(sentence.sentence, mistakePositions)
    const mistakes = words.flatMap((word, position) => (word.isMistaken ? { ...word, position } : []))
    const correctWords = words.length - mistakes.length
    const shared = {
      client_record_id: `sdr_${user_id ?? id}_${sentence.id}_${now}`,
      user_id,
      sentence_id: sentence.id,
    }
    const entry: DictationEntry = {
      record: {
        id,
        ...shared,
        article_id: sentence.sourceType === 'article' ? sentence.sourceId : null,
        collection_id: sentence.userSentenceBookId,
        session_id: runId,
        started_at: new Date(now - practiceSeconds * 1000).toISOString(),
        completed_at: new Date(now).toISOString(),
        duration_ms: practiceSeconds * 1000,
        total_words: words.length,
        correct_words: correctWords,
        mistake_words_count: mistakes.length,
        accuracy: words.length > 0 ? (correctWords / words.length) * 100 : 100,
        is_finished: true,
      },
      mistakes: mistakes.map(({ text, word, position }) => ({
        id: crypto.randomUUID(),
        ...shared,
        word,
        expected_word: text,
        position,
        mistake_type: 'wrong',
      })),
    }
    if (!(await this.#outbox.add(entry))) logError('There is no room for the written sentences')
  }

  /** Sends those of the present learner. What can't be sent now waits for the next time. */
  send(): Promise<boolean> {
    return this.#outbox.send()
  }

  async #deliver({ record, mistakes }: DictationEntry, user_id: string) {
    const rows = mistakes.map((mistake) => ({ ...mistake, user_id, record_id: record.id }))
    const answer = await this.supabase.ask(async (client) => {
      // An answer may have got lost on its way: the backend passes over what it has.
      const known = await client
        .from('sentence_dictation_records')
        .upsert({ ...record, user_id }, { onConflict: 'user_id,client_record_id', ignoreDuplicates: true })
      if (known.error || rows.length === 0) return known
      return client
        .from('sentence_dictation_word_mistakes')
        .upsert(rows, { onConflict: 'user_id,record_id,position,word', ignoreDuplicates: true })
    })
    if (answer.ok) return 'taken'
    logWarning(`The writing of a sentence isn't sent: ${answer.error.message}`)
    return answer.error.kind
  }
}
