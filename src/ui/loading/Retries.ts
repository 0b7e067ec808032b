import { useService, useStore } from '#/base/react'
import { Store } from '#/base/Store'

interface State {
  readonly round: number
  /** Whether an account is on its way, with which all that failed for lack of it will come. */
  readonly isExpecting: boolean
}

/**
 * Has what couldn't be loaded asked for once more, wherever a `StatusView` says so: on a new phone, pages may open before
 * there is an account.
 */
export class Retries extends Store<State> {
  static make = () => new Retries({ round: 0, isExpecting: false })

  begin() {
    this.update({ round: this.state.round + 1 })
  }

  /** Until this is over, what failed looks as if it were still loading. */
  async expect(account: Promise<unknown>) {
    this.update({ isExpecting: true })
    await account.catch(() => {})
    this.update({ isExpecting: false })
  }
}

/** Whether to say that this has failed. What draws a `StatusView` needn't ask. */
export function useHasFailed(status: string): boolean {
  const isExpecting = useStore(useService(Retries), (state) => state.isExpecting)
  return status === 'failed' && !isExpecting
}
