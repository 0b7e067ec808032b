import { boolean, type InferOutput, parse, string } from 'valibot'
import { Clock } from '#/base/Clock'
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { maybe, readableOnes, record, wholeNumber } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { Preferences } from '#/platform/Preferences'
import { resultFor } from './wordAssessmentPolicy'

const queueKey = 'word_assessment_evidence_queue'
const retryMs = 5000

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
    new AssessmentEvidence(get(RepositoryService), get(SupabaseDataSource), get(Preferences), get(Clock))

  readonly #inTurn = inTurn()
  #stopWaiting: Off | undefined

  constructor(
    private readonly learner: { readonly userId: string | undefined },
    private readonly procedures: Pick<SupabaseDataSource, 'rpc'>,
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson' | 'remove'>,
    private readonly clock: Pick<Clock, 'after'>,
  ) {}

  add(item: Pick<WordAssessmentItem, 'id' | 'userId'>, evidence: Omit<Evidence, 'userId' | 'itemId'>) {
    this.#write([...this.#read(), { ...evidence, userId: item.userId, itemId: item.id }])
    void this.send()
  }

  /** The items with what the backend doesn't know yet. */
  apply(items: readonly WordAssessmentItem[]): readonly WordAssessmentItem[] {
    const waiting = this.#read()
    return items.map((item) => {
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
  }

  /** Forgets what still waits for these words: the learner gives other results. */
  withdraw(items: readonly Pick<WordAssessmentItem, 'id'>[]): Promise<void> {
    const ids = new Set(items.map(({ id }) => id))
    return this.#inTurn(async () => this.#write(this.#read().filter(({ itemId }) => !ids.has(itemId))))
  }

  /** True when the backend knows everything. */
  send(): Promise<boolean> {
    return this.#inTurn(async () => {
      for (;;) {
        const next = this.#read().find(({ userId }) => userId === this.learner.userId)
        if (!next) return true
        const answer = await this.procedures.rpc('record_word_assessment_evidence', {
          p_assessment_item_id: next.itemId,
          p_completed: next.completed,
          p_hint_used: next.hintUsed,
          p_error_count: next.errorCount,
          p_response_time_ms: next.responseTimeMs,
        })
        if (!answer.ok && answer.error.kind === 'unreached') {
          this.#tryLater()
          return false
        }
        if (!answer.ok) logWarning(`The backend refuses the result of a test: ${answer.error.message}`)
        const waiting = this.#read() // more may have come meanwhile, behind it
        this.#write(
          waiting.toSpliced(
            waiting.findIndex(({ userId }) => userId === next.userId),
            1,
          ),
        )
      }
    })
  }

  #tryLater() {
    this.#stopWaiting ??= this.clock.after(retryMs, () => {
      this.#stopWaiting = undefined
      void this.send()
    })
  }

  #read(): readonly Evidence[] {
    const stored = this.preferences.getJson(queueKey)
    return parse(readableOnes(evidenceSchema), Array.isArray(stored) ? stored : [])
  }

  #write(evidence: readonly Evidence[]) {
    if (evidence.length > 0) this.preferences.setJson(queueKey, evidence)
    else this.preferences.remove(queueKey)
  }
}
