/*
 * Opens an encrypted SQLite file straight from Node, so that a table of the app can query it
 * through rows() as it would its own database. The constructor sets the key before any other
 * statement; rows() keeps its prepared statements by their SQL text, while insert() prepares one
 * per call and runs its rows in a single transaction.
 */
import Native from 'better-sqlite3-multiple-ciphers'
import type { Database } from '#/data/databases/engine/Database'

type Statement = ReturnType<InstanceType<typeof Native>['prepare']>

/** The same engine without a browser: what the app's own tables are compared with, on the same file. */
export class NativeDatabase implements Pick<Database, 'rows'> {
  readonly #connection: InstanceType<typeof Native>
  readonly #statements = new Map<string, Statement>()

  constructor(path: string, password: string) {
    this.#connection = new Native(path)
    // The key has to come before the first read of the file. A quote in it is doubled, since it
    // would end the SQL string: it's becomes it''s.
    this.execute(`PRAGMA cipher='sqlcipher'; PRAGMA legacy=4; PRAGMA key='${password.replaceAll("'", "''")}'`)
  }

  rows<Row>(sql: string, ...values: unknown[]): Row[] {
    const statement = this.#statements.get(sql) ?? this.#connection.prepare(sql)
    this.#statements.set(sql, statement)
    // The package takes numbered parameters for names.
    const numbered = Object.fromEntries(values.map((value, index) => [index + 1, value]))
    // With ?1 in the text, the values 'ab' and 5 go in as { 1: 'ab', 2: 5 }; plain question marks
    // take them by position.
    return (sql.includes('?1') ? statement.all(numbered) : statement.all(...values)) as Row[]
  }

  execute(sql: string) {
    this.#connection.exec(sql)
  }

  insert(sql: string, rows: unknown[][]) {
    const statement = this.#connection.prepare(sql)
    this.#connection.transaction(() => {
      for (const row of rows) statement.run(...row)
    })()
  }

  close() {
    this.#connection.close()
  }
}
