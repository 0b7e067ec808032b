import { type InferOutput, string, unknown } from 'valibot'
import { parseJson } from '#/base/json'
import { log, logError } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { list, maybe, read, record } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import { HttpManager } from '#/data/http/HttpManager'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Preferences } from '#/platform/Preferences'
import { type StudyReport, studyReportEntries } from './StudyReport'

const queueKey = 'study_session_offline_queue_v2'
const capacity = 100

/** With the learner whose time it was; null before the device got its first account, whose it then becomes. */
const waitingReportSchema = record({ ...studyReportEntries, userId: maybe(string()) })
type WaitingReport = InferOutput<typeof waitingReportSchema>

interface State {
  /** What the server answered last, so that figures can be read anew. */
  readonly delivered: StudyReport | null
}

/** Brings reports of study to the server. They are stored first: learners often leave the app right after studying. */
export class StudyReports extends Store<State> {
  static make = ({ get }: Services) => new StudyReports(get(HttpManager), get(Preferences), get(ProfileStore))

  readonly #inTurn = inTurn()

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove'>,
    private readonly profile: { readonly state: { readonly user: { readonly id: string } | null } },
  ) {
    super({ delivered: null })
  }

  /** Sends what earlier runs of the app couldn't. */
  async init(): Promise<void> {
    this.preferences.remove('study_session_offline_queue') // an older form, which nobody reads
    await this.#inTurn(this.#flush)
  }

  async add(report: WaitingReport): Promise<void> {
    const isStored = this.#write([...this.#read(), report].slice(-capacity))
    if (isStored) await this.#inTurn(this.#flush)
    else if (report.userId === this.#userId) await this.#post(report)
  }

  get #userId() {
    return this.profile.state.user?.id ?? null
  }

  /** The oldest first, one at a time, each under the account of its learner. */
  readonly #flush = async (): Promise<void> => {
    for (let next = this.#next(); next; next = this.#next()) {
      const { sessionId } = next
      if (!(await this.#post(next))) return
      if (!this.#write(this.#read().filter((report) => report.sessionId !== sessionId))) return
    }
  }

  #next(): WaitingReport | undefined {
    const user = this.#userId
    return user === null ? undefined : this.#read().find(({ userId }) => userId === null || userId === user)
  }

  /** False when the report has to wait. One that the server refuses would be refused again. */
  async #post({ userId: _, ...report }: WaitingReport): Promise<boolean> {
    const answer = await this.http.ask('/v1/study/session', unknown(), {
      method: 'POST',
      json: report,
      showError: false,
    })
    if (!answer.ok && answer.error.kind === 'unreached') {
      log(`[StudySession] report failed (network): code=${answer.error.code}`)
      return false
    }
    log(
      `[StudySession] ${answer.ok ? 'reported successfully' : `report rejected by server: code=${answer.error.code}`}`,
    )
    this.update({ delivered: report })
    return true
  }

  #read(): readonly WaitingReport[] {
    const text = this.preferences.get(queueKey)
    if (text === undefined) return []
    const queue = read(list(waitingReportSchema), parseJson(text))
    if (queue.ok) return queue.value
    logError(`[StudySession] the queue is unreadable and set aside: ${queue.error}`)
    this.preferences.set(`${queueKey}_unreadable`, text)
    this.preferences.remove(queueKey)
    return []
  }

  #write(queue: readonly WaitingReport[]): boolean {
    if (queue.length > 0) return this.preferences.set(queueKey, JSON.stringify(queue))
    this.preferences.remove(queueKey)
    return true
  }
}
