import type { Clock } from '#/base/Clock'
import { logError, logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { inTurn } from '#/base/timing/inTurn'
import { onceLater } from '#/base/timing/onceLater'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import type { WaitingChange } from '#/data/databases/records/WaitingDB'
import type { HostedTables } from '#/data/hosted/HostedTables'
import type { HostedFailure } from '#/data/hosted/SupabaseService'
import type { Remote } from '#/platform/remote'
import type { Change, Fields } from './Change'
import type { LocalRecords } from './LocalRecords'
import { modelOf } from './syncedModels'

/** How long a learner's change may take on its way before it waits. */
const patienceMs = 10_000
const retryMs = 5000

/** Which records a change is about. */
const meantBy = (change: Change) => {
  if ('removed' in change) return change.removed
  const { key } = modelOf(change.model)
  return { [key]: change.saved.map((record) => record[key] as string) }
}

/** A change whose maker waits for the backend's word. */
interface MadeChange {
  /** The records as they were. */
  readonly before: readonly Fields[]
  failure?: HostedFailure
}

/**
 * Brings what learners change to the hosted backend, and here: at once or, while the backend can't be reached, here first
 * and there as soon as it can. Nothing overtakes what waits, and everything waits for its own learner.
 */
export class LearnerChanges {
  readonly #inTurn = inTurn()
  readonly #tryLater: () => void
  /** By the ids under which they wait. */
  readonly #made = new Map<number, MadeChange>()

  constructor(
    private readonly learner: { readonly userId: string | undefined },
    private readonly hosted: Pick<HostedTables, 'select' | 'change'>,
    private readonly records: LocalRecords,
    private readonly waiting: Pick<Remote<LocalDatabases>['waitingDB'], 'getNext' | 'remove'>,
    private readonly clock: Pick<Clock, 'after'>,
  ) {
    this.#tryLater = onceLater(clock, retryMs, () => this.#sendWaiting())
  }

  /**
   * Makes the change here at once, and waits for the backend's word on it. Fails when the backend refuses it: nothing is
   * different then. Without a network, or behind other changes that wait, it is a success.
   *
   * @param onKept is told as soon as nothing can get lost any more.
   */
  async make(userId: string, change: Change, onKept = () => {}): Promise<Outcome<undefined, HostedFailure>> {
    const model = modelOf(change.model)
    const made: MadeChange = { before: (await this.records.read(model, { where: meantBy(change) })) as Fields[] }
    const [id = 0] = await this.records.keep(userId, change)
    this.#made.set(id, made)
    onKept()
    return this.#inTurn(async () => {
      const next = await this.waiting.getNext(userId)
      if (next?.id === id) await this.#send(userId, next)
      else if (next) this.#tryLater()
      this.#made.delete(id)
      return made.failure ? refusal(made.failure) : success(undefined)
    })
  }

  /** Sends what waits. True when the backend knows all that the learner has done, false when it can't be reached. */
  async waitForPendingWrites(): Promise<boolean> {
    for (;;) {
      const isSent = await this.#inTurn(() => this.#sendNext())
      if (isSent !== undefined) return isSent
    }
  }

  /** Undefined when more may wait. One at a time, so that a new change needn't wait for all of them. */
  async #sendNext(): Promise<boolean | undefined> {
    const { userId } = this.learner
    const next = userId && (await this.waiting.getNext(userId))
    if (!next) return true
    return (await this.#send(userId, next)) ? undefined : false
  }

  /** False when the change has to wait. */
  async #send(userId: string, { id, change }: WaitingChange): Promise<boolean> {
    const answer = await this.#sendForLearner(userId, change)
    if (!answer.ok && answer.error.kind === 'unreached') {
      this.#tryLater()
      return false
    }
    this.records.touch(change)
    await this.waiting.remove(id)
    if (!answer.ok) await this.#takeBack(id, change, answer.error)
    return true
  }

  async #takeBack(id: number, change: Change, failure: HostedFailure) {
    logError(`The backend refuses a change of ${change.model}: ${failure.message}`)
    const model = modelOf(change.model)
    const where = meantBy(change)
    const answer = await this.records.refresh(model, { where }, () => this.hosted.select(model, { where }))
    const made = this.#made.get(id)
    if (!made) return
    made.failure = failure
    if (!answer.ok)
      await this.records.change({ model: model.name, removed: where }, { model: model.name, saved: made.before })
  }

  async #sendForLearner(userId: string, change: Change): Promise<Outcome<unknown, HostedFailure>> {
    const isOwn = () => userId === this.learner.userId
    if (isOwn()) {
      const answer = await this.#sendInTime(change)
      // Another learner's session is refused, which says nothing of the change.
      if (answer.ok || isOwn()) return answer
    }
    return refusal({ kind: 'unreached', message: 'The learner has left' })
  }

  /** What is too late is broken off: arriving after all, it could undo a newer change. */
  async #sendInTime(change: Change): Promise<Outcome<unknown, HostedFailure>> {
    const limit = new AbortController()
    const late = new Promise<Outcome<unknown, HostedFailure>>((resolve) => {
      limit.signal.onabort = () => resolve(refusal({ kind: 'unreached', message: 'There is no answer' }))
    })
    const stopWaiting = this.clock.after(patienceMs, () => limit.abort())
    const answer = await Promise.race([this.hosted.change(change, limit.signal), late])
    stopWaiting()
    return answer
  }

  #sendWaiting() {
    this.waitForPendingWrites().catch((exception) => logHandle(exception, 'What waits for the backend is unreadable'))
  }
}
