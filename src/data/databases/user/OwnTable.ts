import type { Database } from '#/data/databases/engine/Database'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { type RowOf, Table } from '#/data/databases/engine/Table'

const owner = { userId: "TEXT NOT NULL DEFAULT ''" } as const

/** A table in which each learner of the phone has rows of their own. */
export class OwnTable<const Declared extends Table['columns'] = Table['columns']> extends Table<
  Declared & typeof owner
> {
  /** @param key the column by which a learner's row is known. */
  constructor(name: string, columns: Declared, key: keyof Declared & string) {
    super(name, { ...columns, ...owner }, {}, { [`${name}_of_learner`]: `userId, ${key}` })
  }
}

/** The rows of one learner. Whoever asks here can't forget to name the learner. */
export class OwnRows<Declared extends OwnTable> {
  constructor(
    private readonly database: Database,
    private readonly table: Declared,
    private readonly userId: string,
  ) {}

  /** @param rest what follows the learner in the question, such as "AND id = ?" or "ORDER BY id". */
  select(rest = '', ...values: string[]): RowOf<Declared>[] {
    return this.database.select(this.table, `WHERE userId = ? ${rest}`, this.userId, ...values)
  }

  /** Writes a row in place of the learner's one with the same key. */
  replace(data: object) {
    this.database.replace(this.table, { ...data, userId: this.userId })
  }

  delete(rest = '', ...values: string[]) {
    this.database.run(`DELETE FROM ${this.table.name} WHERE userId = ? ${rest}`, this.userId, ...values)
  }
}

/** What the app asks of one learner's rows, and of no others. */
export abstract class LearnersTable<Declared extends OwnTable> {
  protected abstract readonly table: Declared

  constructor(
    private readonly file: DatabaseUser,
    private readonly userId: string,
  ) {}

  /** All of the changes or, when something fails, none. */
  protected use<Answer>(work: (rows: OwnRows<Declared>) => Answer): Promise<Answer> {
    return this.file.use((database) => database.transaction(() => work(new OwnRows(database, this.table, this.userId))))
  }
}
