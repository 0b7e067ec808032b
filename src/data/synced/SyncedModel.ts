import { type InferInput, type InferOutput, type ObjectEntries, object } from 'valibot'
import type { JsonObject } from '#/base/json'
import type { Outcome } from '#/base/Outcome'
import { read } from '#/base/schema'
import { newTime } from './fields'

/** The record of a model: `type UserGlossaryBook = RecordOf<typeof UserGlossaryBook>`. */
export type RecordOf<Model extends PulledModel> = Readonly<InferOutput<Model['schema']>>

/** A row on this device. */
export type LocalRow = Readonly<Record<string, string | number | null>>

interface Options<Field> {
  /** By which a record is known on both sides; "id" for nearly all. */
  readonly key?: Field
  /** What only this device knows. */
  readonly localFields?: readonly Field[]
  /** What only one record can have besides its key. Two devices may each have made it while they were offline. */
  readonly unique?: readonly Field[]
}

type AnySchema = ObjectEntries[string]

const toColumn = (field: string) => field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)

const isBoolean = (schema: AnySchema): boolean =>
  schema.type === 'boolean' || ('wrapped' in schema && isBoolean(schema.wrapped as AnySchema))

/**
 * A kind of record that lies on this device and in the hosted backend, declared once: both rows follow from its fields. A
 * column bears its field's name in small letters with underscores. These records are only read; see also `SyncedModel`.
 */
export class PulledModel<Fields extends ObjectEntries = ObjectEntries> {
  readonly schema
  readonly key: string
  /** The columns of both sides by their fields, in the order of the declaration. */
  readonly columns: Readonly<Record<string, string>>
  readonly remoteColumns: Readonly<Record<string, string>>
  readonly #booleans: readonly string[]
  readonly #newTimes: readonly string[]

  constructor(
    /** Also that of its table on this device. */
    readonly name: string,
    readonly remoteName: string,
    fields: Fields,
    { key = 'id', localFields = [] }: Options<keyof Fields & string> = {},
  ) {
    this.schema = object(fields)
    this.key = key
    const names = Object.keys(fields)
    this.columns = Object.fromEntries(names.map((field) => [field, toColumn(field)]))
    const remote = Object.entries(this.columns).filter(([field]) => !localFields.includes(field))
    this.remoteColumns = Object.fromEntries(remote)
    this.#booleans = names.filter((field) => isBoolean(fields[field] as AnySchema))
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
    return this.#read(Object.fromEntries(Object.entries(this.remoteColumns).map(([field, name]) => [field, row[name]])))
  }

  fromLocalRow(row: LocalRow): Outcome<RecordOf<this>> {
    const fields: Record<string, unknown> = {}
    for (const [field, name] of Object.entries(this.columns)) fields[field] = row[name]
    for (const field of this.#booleans) fields[field] = fields[field] === 1 // SQLite has no booleans
    return this.#read(fields)
  }

  toLocalRow(record: RecordOf<this>): LocalRow {
    const values = record as Readonly<Record<string, string | number | boolean | null>>
    return Object.fromEntries(
      Object.entries(this.columns).map(([field, name]) => {
        const value = values[field] ?? null
        return [name, typeof value === 'boolean' ? Number(value) : value]
      }),
    )
  }

  #read(fields: JsonObject) {
    return read(this.schema, fields) as Outcome<RecordOf<this>>
  }
}

/** Records that the app writes to the backend as well. */
export class SyncedModel<Fields extends ObjectEntries = ObjectEntries> extends PulledModel<Fields> {
  /** The columns by which the backend finds the record that a new one replaces. */
  readonly identity: readonly string[]

  constructor(name: string, remoteName: string, fields: Fields, options: Options<keyof Fields & string> = {}) {
    super(name, remoteName, fields, options)
    this.identity = (options.unique ?? [this.key]).map(toColumn)
  }

  toRemoteRow(record: RecordOf<this>): JsonObject {
    const values = record as JsonObject
    return Object.fromEntries(Object.entries(this.remoteColumns).map(([field, name]) => [name, values[field]]))
  }
}
