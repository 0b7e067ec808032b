import { Store } from '#/base/Store'

/**
 * Has what couldn't be loaded asked for once more, wherever a `StatusView` says so: on a new phone, pages may open before
 * there is an account.
 */
export class Retries extends Store<{ readonly round: number }> {
  static make = () => new Retries({ round: 0 })

  begin() {
    this.update({ round: this.state.round + 1 })
  }
}
