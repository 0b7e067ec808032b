import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { Table } from '#/data/databases/engine/Table'

export const waitingItem = new Table('waiting_item', {
  id: 'INTEGER PRIMARY KEY AUTOINCREMENT',
  outbox: 'TEXT',
  owner: 'TEXT',
  item: 'JSON',
})

export interface WaitingItem {
  readonly id: number
  readonly item: unknown
}

/** What the app's outboxes hold for their servers, each in its order. */
export class WaitingItemTable {
  constructor(private readonly file: DatabaseUser) {}

  /** Keeps all of them or none. Of a learner's own above the capacity, the oldest make room. */
  add(
    outbox: string,
    items: readonly { readonly owner: string | null; readonly item: object }[],
    capacity: number,
  ): Promise<void> {
    return this.file.use((database) =>
      database.transaction(() => {
        for (const { owner, item } of items) database.replace(waitingItem, { outbox, owner, item })
        const counted = 'id, row_number() OVER (PARTITION BY owner ORDER BY id DESC) AS place'
        const all = `SELECT ${counted} FROM waiting_item WHERE outbox = ?`
        if (Number.isFinite(capacity))
          database.run(
            `DELETE FROM waiting_item WHERE id IN (SELECT id FROM (${all}) WHERE place > ?)`,
            outbox,
            capacity,
          )
      }),
    )
  }

  /** Those of a learner, the oldest first. What nobody owns yet becomes this one's. */
  getAll(outbox: string, owner: string): Promise<WaitingItem[]> {
    return this.file.use((database) => {
      database.run('UPDATE waiting_item SET owner = ? WHERE outbox = ? AND owner IS NULL', owner, outbox)
      return database.select(waitingItem, 'WHERE outbox = ? AND owner = ? ORDER BY id', outbox, owner) as WaitingItem[]
    })
  }

  remove(ids: readonly number[]): Promise<void> {
    const those = 'id IN (SELECT value FROM json_each(?))'
    return this.file.use((database) => database.run(`DELETE FROM waiting_item WHERE ${those}`, JSON.stringify(ids)))
  }
}
