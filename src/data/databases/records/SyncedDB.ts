import type { JsonObject } from '#/base/json'
import { logError } from '#/base/log'
import type { Database } from '#/data/databases/engine/Database'
import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import { DatabaseHolder } from '#/data/databases/engine/DatabaseHolder'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { affectedBy, type Change, type Fields } from '#/data/synced/Change'
import type { Query } from '#/data/synced/Query'
import type { LocalRow, PulledModel } from '#/data/synced/SyncedModel'
import { modelOf, syncedModels } from '#/data/synced/syncedModels'
import { migrate } from './migrate'
import type { WaitingDB } from './WaitingDB'
import { whichRows } from './whichRows'

/** What the backend has for a question. */
export interface RemoteAnswer {
  readonly name: string
  readonly query: Query
  readonly remoteRows: readonly JsonObject[]
}

function remove(database: Database, model: PulledModel, query: Query) {
  const { where, values } = whichRows(model, query)
  database.run(`DELETE FROM ${model.name} WHERE ${where}`, ...values)
}

/** A row that is there already keeps its place, and its values in the columns that aren't written. */
function write(
  database: Database,
  { name, keyColumn, table }: PulledModel,
  rows: readonly LocalRow[],
  columns: string[],
) {
  const here = database.rows<{ key: string | number; row: string }>(
    `SELECT ${keyColumn} AS key, json_array(${columns}) AS row FROM ${name}
     WHERE ${keyColumn} IN (SELECT value FROM json_each(?))`,
    JSON.stringify(rows.map((row) => row[keyColumn])),
  )
  const known = new Map(here.map(({ key, row }) => [key, row]))
  const update = `UPDATE ${name} SET ${columns.map((column) => `${column} = ?`)} WHERE ${keyColumn} = ?`
  for (const row of rows) {
    const values = columns.map((column) => row[column])
    const old = known.get(row[keyColumn] as string)
    if (!old) database.replace(table, row)
    // Most of what is fetched again is as it was, and comparing is ten times as fast as writing.
    else if (JSON.stringify(JSON.parse(old)) !== JSON.stringify(values)) database.run(update, ...values, row[keyColumn])
  }
}

function make(database: Database, change: Change) {
  const model = modelOf(change.model)
  if ('removed' in change) return remove(database, model, { where: change.removed })
  const rows = change.saved.map((record) => model.toLocalRow(record))
  write(database, model, rows, Object.values(model.columns))
}

/**
 * This device's copy of what the hosted backend has; what is lost here is fetched again. Models are called by their names,
 * since it lives in a worker.
 */
export class SyncedDB extends DatabaseHolder {
  protected readonly tag = 'SyncedDB'

  constructor(
    files: DatabaseFiles,
    surroundings: Surroundings,
    private readonly waiting: Pick<WaitingDB, 'add' | 'getAll' | 'remove'>,
  ) {
    super(files, { name: 'corvella.sqlite' }, surroundings)
  }

  /** SQLite writes the answer as one text: that takes a third of the time of reading value by value. */
  read(name: string, query: Query): Promise<Fields[]> {
    const model = modelOf(name)
    const { where, order, limit, values } = whichRows(model, query)
    const sql = `SELECT json_group_array(${model.asRecord} ORDER BY ${order}) AS list FROM
      (SELECT * FROM ${name} WHERE ${where} AND ${model.isWhole} ORDER BY ${order} LIMIT ${limit})`
    return this.use((database) => JSON.parse(database.row<{ list: string }>(sql, ...values)?.list ?? '[]'))
  }

  /** Makes changes of the learner's: all of them or none. */
  change(...changes: Change[]): Promise<void> {
    return this.#write((database) => {
      for (const change of changes) make(database, change)
    })
  }

  /** Makes changes that the backend doesn't know yet. All of them are made and wait for it, or none. */
  async keep(userId: string, ...changes: Change[]): Promise<number[]> {
    const ids = await this.waiting.add(userId, ...changes)
    try {
      await this.change(...changes)
      return ids
    } catch (error) {
      await this.waiting.remove(...ids)
      throw error
    }
  }

  /**
   * Puts the backend's answer to a question in place of what was here. What the changes are about stays: the backend didn't
   * know of them when it answered.
   */
  replace(name: string, query: Query, remoteRows: readonly JsonObject[], changes: readonly Change[]): Promise<void> {
    return this.replaceAll([{ name, query, remoteRows }], changes)
  }

  /** The same for several answers: all of them or, when this device can't keep them, none. */
  replaceAll(answers: readonly RemoteAnswer[], changes: readonly Change[]): Promise<void> {
    const replacements = answers.map((answer) => this.#prepareReplacement(answer, changes))
    return this.#write((database) => {
      for (const replace of replacements) replace(database)
    })
  }

  #prepareReplacement({ name, query, remoteRows }: RemoteAnswer, changes: readonly Change[]) {
    const model = modelOf(name)
    const isChanged = affectedBy(changes, model)
    const rows = remoteRows.flatMap((row) => {
      const record = model.fromRemoteRow(row)
      if (!record.ok) logError(`A ${name} is left out: ${record.error}`) // it doesn't cost the others
      return record.ok && !isChanged(record.value as Fields) ? [model.toLocalRow(record.value)] : []
    })
    const keys = new Set(remoteRows.map((row) => row[model.keyColumn]))
    return (database: Database) => {
      // An answer that reaches its limit may leave out others.
      if (remoteRows.length < (query.limit ?? Infinity)) {
        const { where, values } = whichRows(model, query)
        const here = database.rows<{ key: string | number }>(
          `SELECT ${model.keyColumn} AS key FROM ${name} WHERE ${where}`,
          ...values,
        )
        const gone = here.map(({ key }) => key).filter((key) => !keys.has(key) && !isChanged({ [model.key]: key }))
        remove(database, model, { where: { [model.key]: gone } })
      }
      write(database, model, rows, Object.values(model.remoteColumns))
    }
  }

  /** Deletes all that a learner has here. */
  forget(userIds: readonly string[]): Promise<void> {
    return this.#write((database) => {
      for (const model of syncedModels)
        if ('userId' in model.columns) remove(database, model, { where: { userId: userIds } })
    })
  }

  /** The app may have ended when a change waited already and wasn't made yet. */
  protected async prepare() {
    const changes = await this.waiting.getAll()
    await this.files.use(this.key, (database) =>
      database.transaction(() => {
        migrate(database)
        for (const change of changes) make(database, change)
      }),
    )
  }

  protected discard() {
    return this.files.delete(this.fileName)
  }

  #write(work: (database: Database) => void): Promise<void> {
    return this.use((database) => database.transaction(() => work(database)))
  }
}
