import type { JsonObject } from '#/base/json'
import { type Outcome, success } from '#/base/Outcome'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import type { RemoteAnswer } from '#/data/databases/records/SyncedDB'
import type { Remote } from '#/platform/remote'
import type { Change } from './Change'
import type { Query } from './Query'
import type { PulledModel, RecordOf } from './SyncedModel'
import { modelOf } from './syncedModels'

/** Which records are to be fetched again. */
export interface Question {
  readonly model: PulledModel
  readonly query: Query
}

type Ask<Failure> = (question: Question) => Promise<Outcome<readonly JsonObject[], Failure>>

/**
 * This device's copy of the records, which may be fetched again while the learner changes them: an answer of the backend
 * never takes back what it didn't know of.
 */
export class LocalRecords {
  readonly #changesDuring = new Set<Change[]>()

  constructor(private readonly tables: Pick<Remote<LocalDatabases>, 'syncedDB' | 'waitingDB'>) {}

  async read<Model extends PulledModel>(model: Model, query: Query<RecordOf<Model>>): Promise<RecordOf<Model>[]> {
    return (await this.tables.syncedDB.read(model.name, query as Query)) as RecordOf<Model>[]
  }

  /** All of them or none. */
  change(...changes: Change[]): Promise<void> {
    this.touch(...changes)
    return this.tables.syncedDB.change(...changes)
  }

  /** The same for changes that the backend doesn't know yet: they wait for it from now on. Gives their ids. */
  keep(userId: string, ...changes: Change[]): Promise<number[]> {
    this.touch(...changes)
    return this.tables.syncedDB.keep(userId, ...changes)
  }

  /** Tells that an answer which is on its way may be older than these changes. */
  touch(...changes: Change[]) {
    for (const known of this.#changesDuring) known.push(...changes)
  }

  /** Puts the backend's answer in place of what is here; a refusal changes nothing. */
  refresh<Failure>(model: PulledModel, query: Query, ask: Ask<Failure>): Promise<Outcome<undefined, Failure>> {
    return this.refreshAll([{ model, query }], ask)
  }

  /** The same for several questions: one refusal, and all stays as it is. */
  async refreshAll<Failure>(questions: readonly Question[], ask: Ask<Failure>): Promise<Outcome<undefined, Failure>> {
    const changes: Change[] = []
    this.#changesDuring.add(changes)
    try {
      // Side by side, since home waits for them each morning.
      const asked = questions.map(async (question) => ({ question, answer: await ask(question) }))
      const answers: RemoteAnswer[] = []
      for (const { question, answer } of await Promise.all(asked)) {
        if (!answer.ok) return answer
        answers.push({ name: question.model.name, query: question.query, remoteRows: answer.value })
      }
      changes.push(...(await this.tables.waitingDB.getAll()))
      this.#outdateEarlier(changes, answers)
      await this.tables.syncedDB.replaceAll(answers, changes)
      return success(undefined)
    } finally {
      this.#changesDuring.delete(changes)
    }
  }

  /** What was asked for earlier and is still on its way is older than these answers. */
  #outdateEarlier(own: Change[], answers: readonly RemoteAnswer[]) {
    for (const earlier of this.#changesDuring) {
      if (earlier === own) return
      for (const { name, remoteRows } of answers) {
        const { key, keyColumn } = modelOf(name)
        earlier.push({ model: name, saved: remoteRows.map((row) => ({ [key]: String(row[keyColumn]) })) })
      }
    }
  }
}
