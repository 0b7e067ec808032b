import type { Value } from './Database'

type Columns = Readonly<Record<string, string>>

type ValueOf<Declaration extends string> = string extends Declaration
  ? unknown
  : Declaration extends `JSON${string}`
    ? unknown
    : Declaration extends `${'INTEGER' | 'REAL'}${string}`
      ? number | null
      : string | null

/** A whole row of a table: `RowOf<typeof words>`. */
export type RowOf<Declared extends Table> = ReturnType<Declared['read']>

/**
 * A table, declared once: how it is made, written and read follows from its columns. Each stands as in CREATE TABLE;
 * besides SQLite's own types there is "JSON", for lists, objects and booleans, which lie in the file as text.
 */
export class Table<const Declared extends Columns = Columns> {
  /** SQLite numbers the rows itself. */
  readonly written: readonly string[]
  readonly #json: readonly string[]

  constructor(
    readonly name: string,
    readonly columns: Declared,
    /** By their names, each with what it orders. */
    readonly indexes: Readonly<Record<string, string>> = {},
    /** What they order can't be there twice. */
    readonly uniqueIndexes: Readonly<Record<string, string>> = {},
  ) {
    const names = Object.keys(columns)
    this.written = names.filter((column) => !columns[column]?.includes('PRIMARY KEY'))
    this.#json = names.filter((column) => columns[column]?.startsWith('JSON'))
  }

  get createTable(): string {
    const columns = Object.keys(this.columns).map((column) => this.declare(column))
    return `CREATE TABLE IF NOT EXISTS ${this.name} (${columns.join(', ')});`
  }

  get createIndexes(): string[] {
    const create = (kind: string, indexes: Readonly<Record<string, string>>) =>
      Object.entries(indexes).map(([name, order]) => `CREATE ${kind} IF NOT EXISTS ${name} ON ${this.name}(${order});`)
    return [...create('INDEX', this.indexes), ...create('UNIQUE INDEX', this.uniqueIndexes)]
  }

  declare(column: string): string {
    return `${column} ${this.columns[column]?.replace('JSON', 'TEXT')}`
  }

  /** What follows "INSERT". */
  get into(): string {
    return `INTO ${this.name} (${this.written}) VALUES (${this.written.map(() => '?')})`
  }

  /** The values for `into`. What belongs into a JSON column becomes JSON; a text is taken for one that already has. */
  toValues(data: object): Value[] {
    return this.written.map((column) => {
      const value = (data as Record<string, unknown>)[column]
      const isJson = (typeof value === 'object' && value) || (typeof value === 'boolean' && this.#json.includes(column))
      return isJson ? JSON.stringify(value) : (value as Value)
    })
  }

  /** A row as it was written. */
  read(row: Readonly<Record<string, unknown>>): { readonly [Column in keyof Declared]: ValueOf<Declared[Column]> } {
    const read = { ...row }
    for (const column of this.#json) read[column] = row[column] ? JSON.parse(String(row[column])) : null
    return read as ReturnType<this['read']>
  }
}
