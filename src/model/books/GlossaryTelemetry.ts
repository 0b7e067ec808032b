import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { CrashReports } from '#/model/telemetry/CrashReports'
import type {
  GlossaryFailureClass,
  GlossaryOperation,
  GlossaryOutcome,
  GlossarySubtype,
} from '#/model/telemetry/glossarySignal'

export interface Details {
  readonly failureClass?: GlossaryFailureClass
  /** How many words it was about; only its order of magnitude is told. */
  readonly itemCount?: number
}

/** An event for the crash reports. */
export interface GlossaryEvent {
  readonly message: 'glossary.signal'
  readonly level: 'info' | 'warning'
  readonly tags: Record<string, string>
  readonly fingerprint: string[]
  readonly contexts: { readonly glossary: Record<string, unknown> }
}

interface Signal {
  readonly kind: 'moduleSeen' | 'rollup' | 'failure' | 'integrity'
  /** Of what is known, names that go into the tags. */
  readonly names?: Readonly<Record<string, string>>
  readonly context?: Readonly<Record<string, unknown>>
}

const mostSubtypes = 128
const mostFailures = 5

function bucketOf(count: number) {
  if (count <= 0) return 'zero'
  if (count === 1) return 'one'
  if (count <= 10) return 'twoToTen'
  return count <= 100 ? 'elevenToHundred' : 'overHundred'
}

function toEvent({ kind, names = {}, context = {} }: Signal): GlossaryEvent {
  const tags = { schema_version: '1', feature: 'glossary', signal_kind: kind, sampling_unit: 'foreground_session' }
  const reason = names.failure_class ?? names.integrity_kind ?? 'summary'
  return {
    message: 'glossary.signal',
    level: kind === 'failure' || kind === 'integrity' ? 'warning' : 'info',
    tags: { ...tags, ...names },
    fingerprint: ['glossary', kind, names.operation ?? 'all', reason],
    contexts: {
      glossary: {
        schema_version: 1,
        rate_sampled: true,
        sample_rate: 1.0,
        sampling_unit: 'foreground_session',
        ...context,
      },
    },
  }
}

/**
 * Tells the makers how the word books fare, without a word or a name of anybody's: what came of each operation is counted
 * while the app is in front, and at most five different failures are reported at once.
 */
export class GlossaryTelemetry {
  static make = ({ get }: Services) =>
    new GlossaryTelemetry((event) => get(CrashReports).captureEvent(event), get(Clock))

  #outcomes = new Map<GlossaryOperation, Map<GlossaryOutcome, number>>()
  #subtypes = new Map<string, number>()
  #isTruncated = false
  #reported = new Set<string>()
  #failures = 0
  #isSeen = false
  #waiting: Signal[] = []

  constructor(
    private readonly capture: (event: GlossaryEvent) => Promise<unknown>,
    private readonly clock: Pick<Clock, 'after'>,
  ) {}

  record(operation: GlossaryOperation, outcome: GlossaryOutcome, subtype: GlossarySubtype, details: Details = {}) {
    const { failureClass, itemCount } = details
    this.moduleSeen()
    const outcomes = this.#outcomes.get(operation) ?? new Map<GlossaryOutcome, number>()
    this.#outcomes.set(operation, outcomes.set(outcome, (outcomes.get(outcome) ?? 0) + 1))
    const key = `${operation}.${subtype}.${outcome}`
    if (this.#subtypes.has(key) || this.#subtypes.size < mostSubtypes)
      this.#subtypes.set(key, (this.#subtypes.get(key) ?? 0) + 1)
    else this.#isTruncated = true

    const isFailure =
      outcome === 'definiteError' || (failureClass && ['ambiguousUnknown', 'degraded'].includes(outcome))
    if (!isFailure || !this.#isNew(`${operation}:${subtype}:${failureClass ?? null}`)) return
    this.#send({
      kind: 'failure',
      names: { operation, outcome, subtype, failure_class: failureClass ?? 'unknown' },
      context: itemCount === undefined ? {} : { item_count_bucket: bucketOf(itemCount) },
    })
  }

  /** A word's status was written without its log, or the other way round. */
  recordIntegrity() {
    if (this.#failures >= mostFailures) return
    this.moduleSeen()
    if (!this.#isNew('learningWrite:integrity:learningStatusLogMismatch')) return
    const names = { operation: 'learningWrite', integrity_kind: 'learningStatusLogMismatch' }
    this.#send({ kind: 'integrity', names })
  }

  /** The learner has opened the word books, for the first time since the app came to the front. */
  moduleSeen() {
    if (this.#isSeen) return
    this.#isSeen = true
    this.#send({ kind: 'moduleSeen' })
  }

  /** The app leaves the front. */
  flushForegroundSession() {
    if (!this.#isSeen) return
    const counts = Object.fromEntries(
      [...this.#outcomes].map(([name, outcomes]) => [name, Object.fromEntries(outcomes)]),
    )
    this.#send({
      kind: 'rollup',
      context: {
        ...(this.#outcomes.size > 0 && { counts }),
        ...(this.#subtypes.size > 0 && { subtype_counts: Object.fromEntries(this.#subtypes) }),
        ...(this.#isTruncated && { subtype_counts_truncated: true }),
      },
    })
    this.#outcomes = new Map()
    this.#subtypes = new Map()
    this.#reported = new Set()
    this.#isTruncated = false
    this.#isSeen = false
    this.#failures = 0
  }

  #isNew(failure: string): boolean {
    if (this.#failures >= mostFailures || this.#reported.has(failure)) return false
    this.#reported.add(failure)
    this.#failures++
    return true
  }

  /** All of one moment go together. */
  #send(signal: Signal) {
    if (this.#waiting.push(signal) > 1) return
    this.clock.after(0, () => {
      const signals = this.#waiting
      this.#waiting = []
      for (const signal of signals) this.capture(toEvent(signal)).catch(() => {})
    })
  }
}
