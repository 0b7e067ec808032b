import type { CollectionEvent } from '#/model/collections/CollectionEvent'
import type {
  GlossaryFailureClass,
  GlossaryOperation,
  GlossaryOutcome,
  GlossarySubtype,
} from '#/model/telemetry/glossarySignal'
import type { GlossaryTelemetry } from './GlossaryTelemetry'

type Signal = readonly [GlossaryOutcome, GlossaryFailureClass?]

const done: Signal = ['completedObserved']
const written: Signal = ['definiteStageSuccess']
const refused: Signal = ['expectedRejection']
const unsure: Signal = ['ambiguousUnknown']
const unkept: Signal = ['ambiguousUnknown', 'persistenceUnconfirmed']

/** What the makers are told of each step. */
const signals: Record<
  CollectionEvent['step'],
  readonly [GlossaryOperation, GlossarySubtype, { readonly [Result in CollectionEvent['result']]?: Signal }]
> = {
  bookChosen: ['bookSwitch', 'collectionBook', { done, refused }],
  bookCreated: ['bookLifecycle', 'createBook', { done: written, failed: unsure }],
  bookRenamed: ['bookLifecycle', 'renameBook', { done: written, refused, failed: unsure }],
  bookDeleted: ['bookLifecycle', 'deleteBook', { done: written, refused }],
  itemsRead: ['moduleLoad', 'collectionProvider', { done, failed: ['definiteError', 'caughtException'] }],
  itemAdded: ['wordMutation', 'favorite', { done, refused, failed: unkept }],
  itemRemoved: ['wordMutation', 'unfavorite', { done: unsure, failed: unsure }],
  listAdded: [
    'wordMutation',
    'importWords',
    { done, refused, partlyDone: ['degraded', 'partialWrite'], failed: unkept },
  ],
  listRemoved: ['wordMutation', 'batchRemove', { done, failed: unkept }],
  listMoved: ['wordMutation', 'moveWords', { done: unsure, refused, failed: unsure }],
  itemsForgotten: ['wordMutation', 'clearWords', { done }],
}

/** Tells the makers what becomes of collections of words. */
export const reportCollections =
  (telemetry: Pick<GlossaryTelemetry, 'record'>) =>
  ({ step, result, itemCount }: CollectionEvent) => {
    const [operation, subtype, results] = signals[step]
    const [outcome, failureClass] = results[result] ?? unsure
    telemetry.record(operation, outcome, subtype, { failureClass, itemCount })
  }
