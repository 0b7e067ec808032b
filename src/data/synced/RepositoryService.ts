import { Clock } from '#/base/Clock'
import { isJsonObject } from '#/base/json'
import { logError } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import { HostedTables } from '#/data/hosted/HostedTables'
import { type HostedFailure, SupabaseService } from '#/data/hosted/SupabaseService'
import type { Change, Fields, Removed } from './Change'
import { LearnerChanges } from './LearnerChanges'
import { LocalRecords, type Question } from './LocalRecords'
import type { Query } from './Query'
import type { PulledModel, RecordOf, SyncedModel } from './SyncedModel'

/**
 * What a read waits for. "localOnly": nothing, and the backend isn't asked. "alwaysHydrate": nothing, but the backend is asked
 * for the next time. "awaitRemote": the backend. "awaitRemoteWhenNoneExist": the backend, when there are none here.
 */
export type RepositoryPolicy = 'localOnly' | 'alwaysHydrate' | 'awaitRemote' | 'awaitRemoteWhenNoneExist'

/** "signedOut": the backend knows no learner yet. "failed": this device's own copy can't be read or written. */
export type RepositoryFailure = HostedFailure['kind'] | 'signedOut' | 'failed'

const partSize = 100

/** The records of a change name their learner. What is removed by other values is that of whoever uses the app. */
const ownerOf = (change: Change) =>
  ('saved' in change ? change.saved[0]?.userId : change.removed.userId) as string | undefined

/** An empty list means that there are none. */
export type Found<Model extends PulledModel> =
  | {
      readonly ok: true
      readonly value: readonly RecordOf<Model>[]
      /** The backend was to be asked and couldn't answer: they are as they were the last time. */
      readonly isOld: boolean
    }
  | { readonly ok: false; readonly error: RepositoryFailure }

/** The records that this device shares with the hosted backend. */
export class RepositoryService {
  static make({ get }: Services) {
    const supabase = get(SupabaseService)
    const { tables } = get(Databases)
    const hosted = new HostedTables(supabase)
    const records = new LocalRecords(tables)
    const changes = new LearnerChanges(supabase.learner, hosted, records, tables.waitingDB, get(Clock))
    return new RepositoryService(supabase.learner, records, changes, hosted)
  }

  constructor(
    private readonly learner: { readonly userId: string | undefined },
    private readonly records: Pick<LocalRecords, 'read' | 'refresh' | 'refreshAll'>,
    private readonly changes: Pick<LearnerChanges, 'make' | 'waitForPendingWrites'>,
    private readonly hosted: Pick<HostedTables, 'select'>,
  ) {}

  /** Whose records the learner's are. Empty until the backend knows the learner. */
  get userId(): string {
    return this.learner.userId ?? ''
  }

  get<Model extends PulledModel>(
    model: Model,
    query: Query<RecordOf<Model>> = {},
    { policy = 'localOnly' as RepositoryPolicy, requiresAuth = true } = {},
  ): Promise<Found<Model>> {
    return this.#guard(`Failed to fetch ${model.name}`, requiresAuth, async () => {
      const answer = policy === 'awaitRemote' ? await this.#refresh(model, query) : success(undefined)
      const value = await this.records.read(model, query)
      if (value.length === 0 && policy === 'awaitRemoteWhenNoneExist')
        return this.get(model, query, { policy: 'awaitRemote', requiresAuth })
      if (policy === 'alwaysHydrate') this.#refreshLater(model, query)
      if (value.length === 0 && !answer.ok) return refusal(answer.error.kind)
      return { ok: true, value, isOld: !answer.ok }
    })
  }

  /** What is here, at once, while the backend is asked for the next time. It only waits when nothing is here. */
  async getWithCacheFirstAndBackgroundSync<Model extends PulledModel>(
    model: Model,
    query: Query<RecordOf<Model>> = {},
    { forceRefresh = false } = {},
  ): Promise<Found<Model>> {
    const found = forceRefresh ? undefined : await this.get(model, query)
    if (!found?.ok || found.value.length === 0) return this.get(model, query, { policy: 'awaitRemote' })
    this.#refreshLater(model, query)
    return found
  }

  /** Fetches records of several kinds again, all of them or none. False when that couldn't be done. */
  async refreshAll(questions: readonly Question[]): Promise<boolean> {
    const select = this.#selectForLearner()
    const answer = await this.#guard('Failed to refresh', true, async () => {
      if (!(await this.changes.waitForPendingWrites())) return refusal('unreached')
      return this.records.refreshAll(questions, select)
    })
    return answer.ok
  }

  /** Writes a new record or a new version of one. */
  async upsert<Model extends SyncedModel>(
    model: Model,
    record: RecordOf<Model>,
  ): Promise<Outcome<RecordOf<Model>, RepositoryFailure>> {
    const answer = await this.upsertAll(model, [record])
    return answer.ok ? success(record) : answer
  }

  /**
   * Many at once, in parts that get through a slow network. A refusal ends it: what went before stays.
   *
   * @param onKept is told of each part once it can't get lost any more. The backend may still refuse it.
   */
  async upsertAll<Model extends SyncedModel>(
    model: Model,
    records: readonly RecordOf<Model>[],
    onKept?: (records: readonly RecordOf<Model>[]) => void,
  ): Promise<Outcome<undefined, RepositoryFailure>> {
    for (let at = 0; at < records.length; at += partSize) {
      const part = records.slice(at, at + partSize)
      const change = { model: model.name, saved: part as readonly Fields[] }
      const answer = await this.#change(`Failed to upsert ${model.name}`, change, () => onKept?.(part))
      if (!answer.ok) return answer
    }
    return success(undefined)
  }

  delete<Model extends SyncedModel>(model: Model, record: RecordOf<Model>) {
    const { [model.key]: key, userId } = record as Fields
    return this.deleteWhere(model, { [model.key]: key, userId } as Partial<RecordOf<Model>>)
  }

  /** Deletes all records with these values, or with one of a hundred at the most, such as some words of a book. */
  deleteWhere<Model extends SyncedModel>(
    model: Model,
    values: { readonly [Field in keyof RecordOf<Model>]?: RecordOf<Model>[Field] | readonly string[] },
    onKept?: () => void,
  ) {
    return this.#change(`Failed to delete ${model.name}`, { model: model.name, removed: values as Removed }, onKept)
  }

  /**
   * Puts records that a procedure of the backend has answered with into this device's copy, all of them or none:
   * `take([WordAssessmentItem, answer.value])`. False when they can't be kept.
   */
  async take(...answers: readonly (readonly [PulledModel, unknown])[]): Promise<boolean> {
    const rows = new Map(answers.map(([model, answer]) => [model, [answer].flat().filter(isJsonObject)]))
    const questions = [...rows].map(([model, found]) => {
      return { model, query: { where: { [model.key]: found.map((row) => String(row[model.keyColumn])) } } }
    })
    const names = questions.map(({ model }) => model.name).join(', ')
    const answer = await this.#guard(`Failed to take ${names}`, false, () =>
      this.records.refreshAll(questions, async ({ model }) => success(rows.get(model) ?? [])),
    )
    return answer.ok
  }

  /**
   * Forgets this device's copy, except for what the backend doesn't know yet. To fetch records again, read them with
   * "awaitRemote" instead: that replaces them, and keeps them when the backend can't be reached.
   */
  dropLocalData<Model extends PulledModel>(model: Model, query: Query<RecordOf<Model>> = {}) {
    return this.#guard(`Failed to drop ${model.name}`, false, () =>
      this.records.refresh(model, query as Query, async () => success([])),
    )
  }

  /** Makes sure that the backend knows all that the learner has done, before it works something out. False when it can't. */
  async waitForPendingWrites(): Promise<boolean> {
    return (await this.#guard('Failed to send changes', false, () => this.changes.waitForPendingWrites())) === true
  }

  #change(message: string, change: Change, onKept?: () => void): Promise<Outcome<undefined, RepositoryFailure>> {
    const make = async (userId: string) => {
      const values: unknown[] = 'removed' in change ? Object.values(change.removed) : [change]
      if (values.length === 0 || values.includes(undefined)) throw new TypeError('That would mean all records')
      const answer = await this.changes.make(userId, change, onKept)
      if (answer.ok) return answer
      logError(`RepositoryException: ${message} : ${answer.error.message}`)
      return refusal(answer.error.kind)
    }
    return this.#guard(message, true, make, ownerOf(change))
  }

  async #refresh<Model extends PulledModel>(
    model: Model,
    query: Query<RecordOf<Model>>,
  ): Promise<Outcome<undefined, HostedFailure>> {
    const select = this.#selectForLearner()
    // What the learner did last belongs into the answer.
    if (!(await this.changes.waitForPendingWrites()))
      return refusal({ kind: 'unreached', message: 'Changes still wait' })
    return this.records.refresh(model, query as Query, select)
  }

  /** Asks for whoever uses the app now. To the next learner the backend shows none of these records. */
  #selectForLearner() {
    const { userId } = this.learner
    return async ({ model, query }: Question) => {
      const answer = await this.hosted.select(model, query)
      if (!userId || userId === this.learner.userId) return answer
      return refusal({ kind: 'unreached', message: 'The learner has left' } as const)
    }
  }

  #refreshLater<Model extends PulledModel>(model: Model, query: Query<RecordOf<Model>>) {
    const logFailure = (error: unknown) => logError(`Background sync for ${model.name} failed: ${error}`)
    this.#refresh(model, query).then((answer) => answer.ok || logFailure(answer.error.message), logFailure)
  }

  /** Nothing is thrown at the caller. */
  async #guard<Answer>(
    message: string,
    needsLearner: boolean,
    work: (userId: string) => Promise<Answer>,
    userId = this.userId,
  ): Promise<Answer | { readonly ok: false; readonly error: RepositoryFailure }> {
    if (needsLearner && !userId) {
      logError('RepositoryException: User ID is required')
      return refusal('signedOut')
    }
    try {
      return await work(userId)
    } catch (exception) {
      logError(`RepositoryException: ${message} : ${exception}`)
      return refusal('failed')
    }
  }
}
