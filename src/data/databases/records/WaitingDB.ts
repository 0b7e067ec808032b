/*
 * Keeps changes and outbox items in two tables of one file until they are removed by their ids. A
 * change is added at the end of the queue, and `getNext` gives the oldest of a learner without
 * taking it out, so the same one comes again until `remove` is called with its id. The outboxes
 * reach their table through `itemTable`, which borrows this object's `use`, while `rename` and
 * `forget` cover both tables.
 */
import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import { OnlyCopy } from '#/data/databases/engine/OnlyCopy'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { Table } from '#/data/databases/engine/Table'
import type { Change } from '#/data/synced/Change'
import { WaitingItemTable, waitingItem } from './WaitingItemTable'

/**
 * The order of the changes is that of their ids. AUTOINCREMENT keeps the id of a deleted row from
 * being given again, so an id still held by a caller can't come to mean a later change.
 */
const waitingChange = new Table('waiting_change', {
  id: 'INTEGER PRIMARY KEY AUTOINCREMENT',
  userId: 'TEXT',
  change: 'JSON',
})

export interface WaitingChange {
  readonly id: number
  readonly change: Change
}

/** What learners did and the servers don't know yet: changes of their records, in their order, and the items of the outboxes. */
export class WaitingDB extends OnlyCopy {
  protected readonly tag = 'WaitingDB'
  readonly itemTable = new WaitingItemTable(this)

  constructor(files: DatabaseFiles, surroundings: Surroundings, clock: { now(): number }) {
    super(files, { name: 'corvella_waiting.sqlite' }, surroundings, clock)
  }

  /** Keeps all of them or none, and gives their ids. */
  add(userId: string, ...changes: Change[]): Promise<number[]> {
    return this.use((database) =>
      database.transaction(() =>
        changes.map((change) => {
          // SQLite tells only the id of the latest insert, so each is asked for before the next
          // change goes in.
          database.replace(waitingChange, { userId, change })
          return Number(database.row('SELECT last_insert_rowid() AS id')?.id)
        }),
      ),
    )
  }

  /** The learner's first one. */
  async getNext(userId: string): Promise<WaitingChange | undefined> {
    const [first] = await this.use((database) =>
      database.select(waitingChange, 'WHERE userId = ? ORDER BY id LIMIT 1', userId),
    )
    return first as WaitingChange | undefined
  }

  async getAll(): Promise<Change[]> {
    const rows = await this.use((database) => database.select(waitingChange, 'ORDER BY id'))
    return rows.map(({ change }) => change as Change)
  }

  remove(...ids: number[]): Promise<void> {
    // The ids travel as one JSON list in a single value, however many there are; an empty list
    // deletes nothing.
    const those = 'id IN (SELECT value FROM json_each(?))'
    return this.use((database) => database.run(`DELETE FROM ${waitingChange.name} WHERE ${those}`, JSON.stringify(ids)))
  }

  /** Puts other ids in the place of some, wherever they stand. */
  rename(names: readonly (readonly [before: string, after: string])[]): Promise<void> {
    return this.use((database) =>
      database.transaction(() => {
        for (const name of names) {
          // This replaces text wherever it occurs, inside the JSON and inside longer ids too: with
          // 'b1' to 'x', 'b12' becomes 'x2'. So an id to be replaced must not be part of other
          // text. The pairs work one after the other, and a later one sees what an earlier one
          // wrote. Each statement has two columns, so it takes the pair twice.
          const replaced = (column: string) => `${column} = replace(${column}, ?, ?)`
          database.run(`UPDATE waiting_change SET ${replaced('userId')}, ${replaced('change')}`, ...name, ...name)
          database.run(`UPDATE waiting_item SET ${replaced('owner')}, ${replaced('item')}`, ...name, ...name)
        }
      }),
    )
  }

  /** Deletes all that a learner did and no server knows. */
  forget(userIds: readonly string[]): Promise<void> {
    const those = 'IN (SELECT value FROM json_each(?))'
    return this.use((database) => {
      database.run(`DELETE FROM ${waitingChange.name} WHERE userId ${those}`, JSON.stringify(userIds))
      // Items without an owner stay, since NULL is in no list.
      database.run(`DELETE FROM ${waitingItem.name} WHERE owner ${those}`, JSON.stringify(userIds))
    })
  }

  protected prepare() {
    return this.files.use(this.key, (database) => {
      for (const table of [waitingChange, waitingItem]) database.complete(table)
    })
  }
}
