/*
 * Keeps time-stamped lines in a store, replacing the array on each change so that subscribers
 * notice it.
 */
import type { Clock } from '#/base/Clock'
import { formatDate } from '#/base/dates/formatDate'
import { Store } from '#/base/Store'

/** What the page tells of its uploads, line by line. */
export class TestLog extends Store<{ readonly lines: readonly string[] }> {
  constructor(private readonly clock: Pick<Clock, 'now'>) {
    super({ lines: [] })
  }

  /**
   * Messages of one call share one time. As an arrow function it can be passed on without its
   * instance.
   */
  readonly add = (...messages: readonly string[]) => {
    const time = formatDate(new Date(this.clock.now()), 'HH:mm:ss')
    this.update({ lines: [...this.state.lines, ...messages.map((message) => `[${time}] ${message}`)] })
  }

  clear() {
    this.update({ lines: [] })
  }
}
