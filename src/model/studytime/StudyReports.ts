import { type InferOutput, string, unknown } from 'valibot'
import { log } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { maybe, read, record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'
import type { Outbox } from '#/data/outbox/Outbox'
import { Outboxes } from '#/data/outbox/Outboxes'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Preferences } from '#/platform/Preferences'
import { type StudyReport, studyReportEntries } from './StudyReport'

/** With the learner whose time it was; null before the device got its first account, whose it then becomes. */
const waitingReportSchema = record({ ...studyReportEntries, userId: maybe(string()) })
type WaitingReport = InferOutput<typeof waitingReportSchema>

/** Among the preferences: the session that runs, as it would end now. */
const runningKey = 'study_session_running'

interface State {
  /** What the server answered last, so that figures can be read anew. */
  readonly delivered: StudyReport | null
}

/** Brings reports of study to the server. They are stored first: learners often leave the app right after studying. */
export class StudyReports extends Store<State> {
  static make = ({ get }: Services) =>
    new StudyReports(get(HttpManager), get(Outboxes), get(Preferences), get(ProfileStore))

  readonly #outbox: Outbox<WaitingReport>

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    outboxes: Pick<Outboxes, 'open'>,
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson' | 'remove'>,
    private readonly profile: { readonly state: { readonly user: { readonly id: string } | null } },
  ) {
    super({ delivered: null })
    this.#outbox = outboxes.open({
      key: 'study_session_offline_queue_v2',
      schema: waitingReportSchema,
      getOwner: ({ userId }) => userId,
      getLearner: () => this.#userId,
      deliver: ([report]) => this.#deliver(report as WaitingReport),
      capacity: 100,
    })
    const cutShort = read(waitingReportSchema, preferences.getJson(runningKey))
    if (cutShort.ok) void this.#keep(cutShort.value)
  }

  /** Sends what earlier runs of the app couldn't. */
  async init(): Promise<void> {
    this.preferences.remove('study_session_offline_queue') // an older form, which nobody reads
    await this.send()
  }

  /** False when something has to wait. */
  send(): Promise<boolean> {
    return this.#outbox.send()
  }

  /** Takes down how far a session has come. If the phone ends the app without a word, that counts. */
  note(report: WaitingReport) {
    this.preferences.setJson(runningKey, report)
  }

  async add(report: WaitingReport): Promise<void> {
    if (await this.#keep(report)) await this.send()
    else if (report.userId === this.#userId) await this.#deliver(report)
  }

  #keep(report: WaitingReport): Promise<boolean> {
    const isKept = this.#outbox.add(report)
    this.preferences.remove(runningKey)
    return isKept
  }

  get #userId() {
    return this.profile.state.user?.id ?? null
  }

  async #deliver({ userId: _, ...report }: WaitingReport) {
    const answer = await this.http.ask('/v1/study/session', unknown(), {
      method: 'POST',
      json: report,
      showError: false,
    })
    if (!answer.ok && answer.error.kind === 'unreached') {
      log(`[StudySession] report failed (network): code=${answer.error.code}`)
      return 'unreached'
    }
    log(
      `[StudySession] ${answer.ok ? 'reported successfully' : `report rejected by server: code=${answer.error.code}`}`,
    )
    this.update({ delivered: report })
    return answer.ok ? 'taken' : 'refused'
  }
}
