/*
 * Builds outboxes that share one preferences store, one database table and one clock, and differ
 * only in the post they are opened with. `make` takes the three from the services, and `open`
 * returns a new `Outbox` at each call, even for the same post.
 */
import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import { Preferences } from '#/platform/Preferences'
import { Outbox, type Post } from './Outbox'

/** Opens the outboxes of the app: `outboxes.open({ key: 'letters', … })`. */
export class Outboxes {
  static make = ({ get }: Services) =>
    new Outboxes(get(Preferences), get(Databases).tables.waitingDB.itemTable, get(Clock))

  constructor(
    private readonly preferences: ConstructorParameters<typeof Outbox>[0],
    private readonly table: ConstructorParameters<typeof Outbox>[1],
    private readonly clock: Pick<Clock, 'after'>,
  ) {}

  open<Item extends object>(post: Post<Item>): Outbox<Item> {
    return new Outbox(this.preferences, this.table, this.clock, post)
  }
}
