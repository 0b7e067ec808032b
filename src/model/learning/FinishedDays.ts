import { type InferOutput, string } from 'valibot'
import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { record } from '#/base/schema'
import type { Outbox } from '#/data/outbox/Outbox'
import { Outboxes } from '#/data/outbox/Outboxes'
import { LearningEvents } from './LearningEvents'
import { type ChangedSession, UserWordLearningRepository } from './UserWordLearningRepository'

/** A day whose figures are still to be worked out. */
type FinishedDay = InferOutput<typeof finishedDaySchema>
const finishedDaySchema = record({
  userId: string(),
  bookId: string(),
  finishedAt: string(),
  /** The learner's own day, such as "2027-01-31". */
  day: string(),
})

/** Ends the session of a day that is finished: at once or, when that was in a tunnel, afterwards. */
export class FinishedDays {
  static make = ({ get }: Services) =>
    new FinishedDays(get(UserWordLearningRepository), get(Outboxes), get(LearningEvents), get(Clock))

  readonly #outbox: Outbox<FinishedDay>
  /** The day that is being finished now, and what has become of its session. */
  #latest: { readonly finishedAt: string; session: ChangedSession } | undefined

  constructor(
    private readonly repository: Pick<UserWordLearningRepository, 'userId' | 'finishCompletionLog'>,
    outboxes: Pick<Outboxes, 'open'>,
    private readonly events: Pick<LearningEvents, 'tell'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    this.#outbox = outboxes.open({
      key: 'finished_learning_days_queue',
      schema: finishedDaySchema,
      getOwner: ({ userId }) => userId,
      getLearner: () => repository.userId,
      deliver: ([day]) => this.#end(day as FinishedDay),
    })
  }

  /** "later" is made up for as soon as the backend answers. @param day such as "2027-01-31"; past midnight it may be the one before. */
  async finish(bookId: string, day: string): Promise<ChangedSession> {
    const finishedAt = new Date(this.clock.now()).toISOString()
    const latest = { finishedAt, session: 'later' as ChangedSession }
    this.#latest = latest
    const finished = { userId: this.repository.userId, bookId, finishedAt, day }
    if (await this.#outbox.add(finished)) await this.report()
    else await this.#end(finished)
    this.#latest = undefined
    if (latest.session === 'later') this.events.tell({ step: 'dayEnded', isDone: false }) // it has its tick all the same
    return latest.session
  }

  /** Ends the sessions that are left from finished days. False when the backend can't be reached. */
  report(): Promise<boolean> {
    return this.#outbox.send()
  }

  /** The finished days that the backend doesn't know of yet. */
  async getWaiting() {
    const days = (await this.#outbox.getItems()) ?? []
    return days.map(({ bookId, finishedAt, day }) => ({ bookId, at: Date.parse(finishedAt), day }))
  }

  async #end({ bookId, finishedAt }: FinishedDay): Promise<'taken' | 'unreached'> {
    const latest = this.#latest?.finishedAt === finishedAt ? this.#latest : undefined
    const session = await this.repository.finishCompletionLog(bookId, latest ? undefined : finishedAt)
    if (latest) latest.session = session
    if (session === 'later') return 'unreached'
    this.events.tell({ step: 'dayEnded', isDone: true })
    return 'taken'
  }
}
