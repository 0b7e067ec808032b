import { type InferOutput, parse, string } from 'valibot'
import type { Clock } from '#/base/Clock'
import { readableOnes, record } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import { onceLater } from '#/base/timing/onceLater'
import type { Preferences } from '#/platform/Preferences'
import type { ChangedSession, UserWordLearningRepository } from './UserWordLearningRepository'

/** Days whose figures are still to be worked out. The learner's id follows. */
const unreportedKey = 'unreported_learning_days_'
const retryMs = 5000

type FinishedDay = InferOutput<typeof finishedDaySchema>
const finishedDaySchema = record({ bookId: string(), finishedAt: string() })

interface App {
  readonly repository: Pick<UserWordLearningRepository, 'userId' | 'finishCompletionLog'>
  readonly preferences: Pick<Preferences, 'getJson' | 'setJson' | 'remove'>
  readonly clock: Pick<Clock, 'now' | 'after'>
}

/** Ends the session of a day that is finished: at once or, when that was in a tunnel, afterwards. */
export class FinishedDays {
  readonly #inTurn = inTurn()
  readonly #tryLater: () => void

  constructor(private readonly app: App) {
    this.#tryLater = onceLater(app.clock, retryMs, () => void this.report())
  }

  /** "later" is made up for as soon as the backend answers. */
  finish(bookId: string): Promise<ChangedSession> {
    const day = { bookId, finishedAt: new Date(this.app.clock.now()).toISOString() }
    this.#setUnreported([...this.#unreported, day])
    return this.#inTurn(() => this.#end(day))
  }

  /** Ends the sessions that are left from finished days. False when the backend can't be reached. */
  report(): Promise<boolean> {
    return this.#inTurn(async () => {
      for (const day of this.#unreported) await this.#end(day, day.finishedAt)
      return this.#unreported.length === 0
    })
  }

  async #end(day: FinishedDay, finishedAt?: string): Promise<ChangedSession> {
    const session = await this.app.repository.finishCompletionLog(day.bookId, finishedAt)
    if (session === 'later') this.#tryLater()
    else this.#setUnreported(this.#unreported.filter((other) => other.finishedAt !== day.finishedAt))
    return session
  }

  get #key() {
    return unreportedKey + this.app.repository.userId
  }

  get #unreported(): readonly FinishedDay[] {
    const stored = this.app.preferences.getJson(this.#key)
    return parse(readableOnes(finishedDaySchema), Array.isArray(stored) ? stored : [])
  }

  #setUnreported(days: readonly FinishedDay[]) {
    if (days.length > 0) this.app.preferences.setJson(this.#key, days)
    else this.app.preferences.remove(this.#key)
  }
}
