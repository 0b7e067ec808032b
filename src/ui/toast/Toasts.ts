import type { Clock } from '#/base/Clock'
import { Store } from '#/base/Store'

/** Where a toast stands, and how many pixels lower than usual. */
export interface ToastPosition {
  readonly align: 'top' | 'center' | 'bottom'
  readonly offset?: number
}

export interface Toast {
  readonly id: number
  readonly message: string
  readonly position: ToastPosition
  readonly isLeaving: boolean
}

interface State {
  /** From the oldest to the newest. */
  readonly toasts: readonly Toast[]
}

const shownMs = 2300
const fadeMs = 250

/** Short messages that come and go by themselves, over everything else. */
export class Toasts extends Store<State> {
  #lastId = 0

  constructor(private readonly clock: Clock) {
    super({ toasts: [] })
  }

  /** `toasts.showToast(sprintf('Saved'))`. Those that are showing stay, but the same message never stands there twice. */
  readonly showToast = (message: string, position: ToastPosition = { align: 'center' }) => {
    const id = ++this.#lastId
    const others = this.state.toasts.filter((toast) => toast.message !== message || toast.isLeaving)
    this.update({ toasts: [...others, { id, message, position, isLeaving: false }] })
    this.clock.after(shownMs, () => {
      this.update({
        toasts: this.state.toasts.map((toast) => (toast.id === id ? { ...toast, isLeaving: true } : toast)),
      })
    })
    this.clock.after(shownMs + fadeMs, () => {
      this.update({ toasts: this.state.toasts.filter((toast) => toast.id !== id) })
    })
  }
}
