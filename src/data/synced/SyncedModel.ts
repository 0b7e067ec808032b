import { type InferInput, type InferOutput, type ObjectEntries, object, safeParse } from 'valibot'
import type { JsonObject } from '#/base/json'
import type { Outcome } from '#/base/Outcome'
import { read, wholeNumber } from '#/base/schema'
import { Table } from '#/data/databases/engine/Table'
import { newTime, time } from './fields'

/** The record of a model: `type UserGlossaryBook = RecordOf<typeof UserGlossaryBook>`. */
export type RecordOf<Model extends PulledModel> = Readonly<InferOutput<Model['schema']>>

/** A row on this device. */
export type LocalRow = Readonly<Record<string, string | number | null>>

interface Options<Field> {
  /** By which a record is known on both sides; "id" for nearly all. */
  readonly key?: Field
  /** What only this device knows. */
  readonly localFields?: readonly Field[]
  /** By what this device looks records up. */
  readonly indexes?: readonly Field[]
  readonly uniqueIndexes?: readonly (readonly Field[])[]
}

type AnySchema = ObjectEntries[string]

const toColumn = (field: string) => field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)

function columnType(schema: AnySchema): string {
  if ('wrapped' in schema) return columnType(schema.wrapped as AnySchema)
  if (schema === (time as AnySchema)) return 'DATETIME'
  if (schema === (wholeNumber as AnySchema)) return 'INTEGER'
  return schema.type === 'boolean' ? 'BOOLEAN' : schema.type === 'number' ? 'DOUBLE' : 'VARCHAR'
}

/** What a record has where nobody has said otherwise; null also for what each one gets anew, such as its time. */
function usualValue(schema: AnySchema): string | number | null {
  const value: unknown = 'default' in schema ? schema.default : null
  if (typeof value === 'boolean') return Number(value)
  return typeof value === 'string' || typeof value === 'number' ? value : null
}

/** In SQL. Rows that were stored before their table had the column get its usual value with it. */
function declareColumn(schema: AnySchema): string {
  const value = usualValue(schema)
  if (value === null) return columnType(schema)
  return `${columnType(schema)} DEFAULT ${typeof value === 'string' ? `'${value}'` : value}`
}

/**
 * A kind of record that lies on this device and in the hosted backend, declared once: its table here and both rows follow
 * from its fields. A column bears its field's name in small letters with underscores. These records are only read; see also
 * `SyncedModel`.
 */
export class PulledModel<Fields extends ObjectEntries = ObjectEntries> {
  readonly schema
  readonly key: string
  readonly keyColumn: string
  /** The columns by their fields. */
  readonly columns: Readonly<Record<string, string>>
  readonly remoteColumns: Readonly<Record<string, string>>
  readonly table: Table
  /** In SQL: the record of a row as JSON, and which rows are whole. Older versions of the app left some without a value. */
  readonly asRecord: string
  readonly isWhole: string
  readonly #newTimes: readonly string[]
  readonly #usualValues: LocalRow

  constructor(
    /** Also that of its table on this device. */
    readonly name: string,
    readonly remoteName: string,
    fields: Fields,
    { key = 'id', localFields = [], indexes = [], uniqueIndexes = [] }: Options<keyof Fields & string> = {},
  ) {
    this.schema = object(fields)
    this.key = key
    this.keyColumn = toColumn(key)
    const names = Object.keys(fields)
    this.columns = Object.fromEntries(names.map((field) => [field, toColumn(field)]))
    const remote = Object.entries(this.columns).filter(([field]) => !localFields.includes(field))
    this.remoteColumns = Object.fromEntries(remote)

    const perColumn = <Value>(describe: (schema: AnySchema) => Value) =>
      names.map((field) => [toColumn(field), describe(fields[field] as AnySchema)] as const)
    const types = perColumn(columnType)
    this.#usualValues = Object.fromEntries(perColumn(usualValue))
    const index = (columns: readonly string[]) => [`index_${name}_on_${columns.join('_')}`, columns.join(', ')] as const
    this.table = new Table(
      name,
      { _store_id: 'INTEGER PRIMARY KEY', ...Object.fromEntries(perColumn(declareColumn)) },
      Object.fromEntries(indexes.map((field) => index([toColumn(field)]))),
      Object.fromEntries([[key], ...uniqueIndexes].map((together) => index(together.map(toColumn)))),
    )
    // SQLite has no booleans.
    const jsonOf = (column: string, type: string) =>
      type === 'BOOLEAN' ? `json(iif(${column} = 1, 'true', 'false'))` : column
    this.asRecord = `json_object(${types.map(([column, type], at) => `'${names[at]}', ${jsonOf(column, type)}`)})`
    const required = names.filter((field) => {
      const { success, output } = safeParse(fields[field] as AnySchema, null)
      return !success || output !== null
    })
    this.isWhole = required.map((field) => `${toColumn(field)} IS NOT NULL`).join(' AND ')
    this.#newTimes = names.filter((field) => fields[field] === (newTime as AnySchema))
  }

  /** A new record. What is left out gets its usual value. */
  create(values: InferInput<this['schema']>, clock: { now(): number }): RecordOf<this> {
    const now = new Date(clock.now()).toISOString()
    const answer = this.#read({ ...Object.fromEntries(this.#newTimes.map((field) => [field, now])), ...values })
    if (!answer.ok) throw new TypeError(`${this.name}: ${answer.error}`)
    return answer.value
  }

  fromRemoteRow(row: JsonObject): Outcome<RecordOf<this>> {
    return this.#read(Object.fromEntries(Object.entries(this.columns).map(([field, name]) => [field, row[name]])))
  }

  toLocalRow(record: RecordOf<this>): LocalRow {
    const values = record as Readonly<Record<string, string | number | boolean | null>>
    return Object.fromEntries(
      Object.entries(this.columns).map(([field, name]) => {
        const value = values[field] ?? this.#usualValues[name] ?? null // a change of an older version lacks what came later
        return [name, typeof value === 'boolean' ? Number(value) : value]
      }),
    )
  }

  #read(fields: JsonObject): Outcome<RecordOf<this>> {
    return read(this.schema, fields) as Outcome<RecordOf<this>>
  }
}

/** Records that the app writes to the backend as well. */
export class SyncedModel<Fields extends ObjectEntries = ObjectEntries> extends PulledModel<Fields> {
  /** The columns by which the backend finds the record that a new one replaces. */
  readonly identity: readonly string[]

  constructor(
    name: string,
    remoteName: string,
    fields: Fields,
    {
      identity,
      ...options
    }: Options<keyof Fields & string> & {
      /**
       * What else than its key only one record of a learner can have. Two devices may each have made it while they were
       * offline; the later one then replaces the other.
       */
      readonly identity?: readonly (keyof Fields & string)[]
    } = {},
  ) {
    super(name, remoteName, fields, options)
    this.identity = ['userId', ...(identity ?? [this.key])].map(toColumn)
  }

  /**
   * What an older version of the app has left to send lacks the fields that came later. They must not even be named, or the
   * backend would take them for null.
   */
  toRemoteRow(record: RecordOf<this>): JsonObject {
    const known = Object.entries(this.remoteColumns).filter(([field]) => field in record)
    return Object.fromEntries(known.map(([field, name]) => [name, (record as JsonObject)[field]]))
  }
}
