import { boolean, type InferOutput, string } from 'valibot'
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { maybe, record, wholeNumber } from '#/base/schema'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { Outbox } from '#/data/outbox/Outbox'
import { Outboxes } from '#/data/outbox/Outboxes'
import { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { resultFor } from './wordAssessmentPolicy'

/** How a word was typed so far; "completed" when it was finished with that. */
type Evidence = InferOutput<typeof evidenceSchema>
const evidenceSchema = record({
  userId: string(),
  itemId: string(),
  completed: boolean(),
  hintUsed: boolean(),
  errorCount: wholeNumber,
  responseTimeMs: maybe(wholeNumber),
})

/** Brings the results of a test to the backend, one after the other. What can't be sent now outlives the app. */
export class AssessmentEvidence {
  static make = ({ get }: Services) =>
    new AssessmentEvidence(get(RepositoryService), get(SupabaseDataSource), get(Outboxes))

  readonly #outbox: Outbox<Evidence>

  constructor(
    private readonly repository: Pick<RepositoryService, 'userId' | 'take'>,
    private readonly procedures: Pick<SupabaseDataSource, 'rpc'>,
    outboxes: Pick<Outboxes, 'open'>,
  ) {
    this.#outbox = outboxes.open({
      key: 'word_assessment_evidence_queue',
      schema: evidenceSchema,
      getOwner: ({ userId }) => userId,
      getLearner: () => repository.userId,
      deliver: ([evidence]) => this.#deliver(evidence as Evidence),
    })
  }

  async add(item: Pick<WordAssessmentItem, 'id' | 'userId'>, evidence: Omit<Evidence, 'userId' | 'itemId'>) {
    await this.#outbox.add({ ...evidence, userId: item.userId, itemId: item.id })
    void this.send()
  }

  /** The items with what the backend doesn't know yet. Nothing when that can't be read: words would be asked again. */
  async apply(items: readonly WordAssessmentItem[]): Promise<readonly WordAssessmentItem[] | undefined> {
    const waiting = await this.#outbox.getItems()
    return (
      waiting &&
      items.map((item) => {
        const own = waiting.filter(({ itemId }) => itemId === item.id)
        const hintUsed = own.some((evidence) => evidence.hintUsed)
        const errorCount = Math.max(0, ...own.map((evidence) => evidence.errorCount))
        if (own.length === 0 || item.result !== 'pending') return item
        const known = {
          ...item,
          hintUsed: item.hintUsed || hintUsed,
          errorCount: Math.max(item.errorCount, errorCount),
        }
        return own.some(({ completed }) => completed) ? { ...known, result: resultFor(known, item) } : known
      })
    )
  }

  /** Forgets what still waits for these words: the learner gives other results. */
  withdraw(items: readonly Pick<WordAssessmentItem, 'id'>[]): Promise<void> {
    const ids = new Set(items.map(({ id }) => id))
    return this.#outbox.withdraw(({ itemId }) => ids.has(itemId))
  }

  /** True when the backend knows everything. */
  send(): Promise<boolean> {
    return this.#outbox.send()
  }

  async #deliver({ itemId, completed, hintUsed, errorCount, responseTimeMs }: Evidence) {
    const answer = await this.procedures.rpc('record_word_assessment_evidence', {
      p_assessment_item_id: itemId,
      p_completed: completed,
      p_hint_used: hintUsed,
      p_error_count: errorCount,
      p_response_time_ms: responseTimeMs,
    })
    if (answer.ok) {
      // Else a phone in a tunnel would ask the word again.
      await this.repository.take([WordAssessmentItem, answer.value])
      return 'taken'
    }
    if (answer.error.kind === 'refused') logWarning(`The backend refuses the result of a test: ${answer.error.message}`)
    return answer.error.kind
  }
}
