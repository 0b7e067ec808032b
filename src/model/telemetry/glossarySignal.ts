import type { ErrorEvent } from '@sentry/browser'
import { isJsonObject, type JsonObject } from '#/base/json'

const signalKinds = ['moduleSeen', 'rollup', 'failure', 'integrity']
const operations = [
  'moduleLoad',
  'catalogQuery',
  'bookLifecycle',
  'bookSwitch',
  'wordMutation',
  'learningRead',
  'learningWrite',
  'progressReset',
] as const
const outcomes = [
  'definiteError',
  'definiteStageSuccess',
  'completedObserved',
  'expectedRejection',
  'ambiguousUnknown',
  'degraded',
] as const
const subtypes = [
  'collectionProvider',
  'learningProvider',
  'catalogInitial',
  'catalogManualRefresh',
  'catalogSearch',
  'catalogDetail',
  'defaultBook',
  'createBook',
  'renameBook',
  'deleteBook',
  'attachSystemBook',
  'learningBook',
  'collectionBook',
  'favorite',
  'unfavorite',
  'importWords',
  'batchRemove',
  'moveWords',
  'clearWords',
  'todayTasks',
  'statistics',
  'weeklyCheckin',
  'learningSummary',
  'learningResult',
  'markFamiliar',
  'assessment',
  'sessionStart',
  'sessionFinish',
  'extraBatch',
  'resetSingleWord',
  'resetStatuses',
  'resetCurrentBook',
] as const
const failureClasses = [
  'caughtException',
  'repositoryFailure',
  'persistenceUnconfirmed',
  'partialWrite',
  'parsingFailure',
  'invalidState',
  'networkFailure',
  'authenticationFailure',
  'unknown',
] as const
const integrityKinds = [
  'uiPersistenceMismatch',
  'bookContextMismatch',
  'learningStatusLogMismatch',
  'statsInvariantMismatch',
  'localDeclaredCountMismatch',
]
const countBuckets = ['zero', 'one', 'twoToTen', 'elevenToHundred', 'overHundred']

export type GlossaryOperation = (typeof operations)[number]
export type GlossaryOutcome = (typeof outcomes)[number]
export type GlossarySubtype = (typeof subtypes)[number]
export type GlossaryFailureClass = (typeof failureClasses)[number]

const allowedTags = {
  signal_kind: signalKinds,
  operation: operations,
  outcome: outcomes,
  subtype: subtypes,
  failure_class: failureClasses,
  integrity_kind: integrityKinds,
}

const mostSubtypes = 128

const isCount = (value: unknown) => Number.isInteger(value) && Number(value) >= 1 && Number(value) <= 1_000_000

/** What a signal says may be one of the known names, or nothing. */
const known = (names: readonly string[], value: unknown) => names.find((name) => name === value)

const objectOf = (value: unknown): JsonObject => (isJsonObject(value) ? value : {})

const isFilled = (value: object) => Object.keys(value).length > 0

export const isGlossarySignal = ({ message, tags }: ErrorEvent) =>
  message === 'glossary.signal' && tags?.feature === 'glossary'

/**
 * A signal of the word books, built anew from names and numbers that are known to tell nothing of the learner. Whatever else
 * the event carried stays on the device.
 */
export function rebuildGlossarySignal(event: ErrorEvent): ErrorEvent {
  const tags = Object.fromEntries(
    Object.entries(allowedTags).flatMap(([tag, names]) => {
      const name = known(names, event.tags?.[tag])
      return name ? [[tag, name]] : []
    }),
  )
  const { signal_kind: kind, operation, failure_class: failure, integrity_kind: integrity } = tags
  const { event_id, timestamp, release, dist, environment, platform, sdk } = event
  return {
    type: undefined,
    ...{ event_id, timestamp, release, dist, environment, platform, sdk },
    message: 'glossary.signal',
    level: kind === 'failure' || kind === 'integrity' ? 'warning' : 'info',
    tags: { schema_version: '1', feature: 'glossary', sampling_unit: 'foreground_session', ...tags },
    fingerprint: ['glossary', kind ?? 'unknown', operation ?? 'all', failure ?? integrity ?? 'summary'],
    contexts: { glossary: rebuildContext(objectOf(event.contexts?.glossary)) },
  }
}

function rebuildContext(context: JsonObject) {
  const bucket = known(countBuckets, context.item_count_bucket)
  const counts = rebuildCounts(objectOf(context.counts))
  const subtypeCounts = rebuildSubtypeCounts(objectOf(context.subtype_counts))
  return {
    schema_version: 1,
    rate_sampled: true,
    sample_rate: 1.0,
    sampling_unit: 'foreground_session',
    ...(bucket && { item_count_bucket: bucket }),
    ...(context.subtype_counts_truncated === true && { subtype_counts_truncated: true }),
    ...(isFilled(counts) && { counts }),
    ...(isFilled(subtypeCounts) && { subtype_counts: subtypeCounts }),
  }
}

function rebuildCounts(counts: JsonObject) {
  const rows = operations.map((operation) => {
    const row = objectOf(counts[operation])
    return [operation, Object.fromEntries(outcomes.flatMap((name) => (isCount(row[name]) ? [[name, row[name]]] : [])))]
  })
  return Object.fromEntries(rows.filter(([, row]) => row && isFilled(Object(row))))
}

function rebuildSubtypeCounts(counts: JsonObject) {
  const isKnown = (key: string) => {
    const [operation = '', subtype = '', outcome = '', ...rest] = key.split('.')
    return (
      rest.length === 0 && Boolean(known(operations, operation) && known(subtypes, subtype) && known(outcomes, outcome))
    )
  }
  const entries = Object.entries(counts).filter(([key, count]) => isKnown(key) && isCount(count))
  return Object.fromEntries(entries.slice(0, mostSubtypes))
}
