import { Events } from '#/base/Events'
import type { Services } from '#/base/Services'
import { type Details, GlossaryTelemetry } from '#/model/books/GlossaryTelemetry'
import type { GlossaryOperation, GlossaryOutcome, GlossarySubtype } from '#/model/telemetry/glossarySignal'

type Signal = readonly [GlossaryOutcome, Details['failureClass']?]

const done: Signal = ['completedObserved']
const exception: Signal = ['definiteError', 'caughtException']
const unread: Signal = ['definiteError', 'repositoryFailure']
const unkept: Signal = ['definiteError', 'persistenceUnconfirmed']
const unsure: Signal = ['ambiguousUnknown']

/** All that happens to the learner's words, and what the makers are told when it succeeds or fails. */
const steps = {
  dayRead: ['moduleLoad', 'learningProvider', done, exception],
  tasksChosen: ['learningRead', 'todayTasks', done, unread],
  wordsCounted: ['learningRead', 'statistics', done, unread],
  /** The makers learn of it from the backend. */
  dayEnded: null,
  weekRead: ['learningRead', 'weeklyCheckin', done, unread],
  answered: ['learningWrite', 'learningResult', done, unkept],
  markedFamiliar: ['learningWrite', 'markFamiliar', ['definiteStageSuccess'], unkept],
  batchAdded: ['learningWrite', 'extraBatch', done, unsure],
  wordReset: ['progressReset', 'resetSingleWord', done, unkept],
  bookReset: ['progressReset', 'resetCurrentBook', ['definiteStageSuccess'], unsure],
  bookCopied: ['bookSwitch', 'attachSystemBook', done, ['ambiguousUnknown', 'persistenceUnconfirmed']],
  bookChosen: ['bookSwitch', 'learningBook', done, unread],
  bookKept: ['bookSwitch', 'learningBook', ['expectedRejection'], unread],
} as const satisfies Record<string, readonly [GlossaryOperation, GlossarySubtype, Signal, Signal] | null>

export interface LearningEvent {
  readonly step: keyof typeof steps
  readonly isDone: boolean
  /** How many words it was about. */
  readonly itemCount?: number
}

/** Tells what happens to the learner's words: to the makers, and to all that follows from it. */
export class LearningEvents extends Events<LearningEvent> {
  static make = ({ get }: Services) => {
    const events = new LearningEvents()
    events.subscribe(({ step, isDone, itemCount }) => {
      const signal = steps[step]
      if (!signal) return
      const [operation, subtype, success, failure] = signal
      const [outcome, failureClass]: Signal = isDone ? success : failure
      get(GlossaryTelemetry).record(operation, outcome, subtype, { failureClass, itemCount })
    })
    return events
  }
}
