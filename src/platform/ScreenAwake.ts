import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { inTurn } from '#/base/timing/inTurn'
import { Device } from './Device'

/** Keeps the screen from going dark for as long as anybody needs it: each holds it for itself. */
export class ScreenAwake {
  static make = ({ get }: Services) => new ScreenAwake(get(Device))

  readonly #holders = new Set<object>()
  readonly #inTurn = inTurn()
  #lock: WakeLockSentinel | undefined

  constructor(private readonly device: Pick<Device, 'state' | 'onState'>) {
    device.onState(() => this.#follow()) // the browser lets go when the app is left
  }

  /** Until the answer is called. */
  readonly hold = (): Off => {
    const holder = {}
    this.#holders.add(holder)
    this.#follow()
    return () => {
      if (this.#holders.delete(holder)) this.#follow()
    }
  }

  #follow() {
    void this.#inTurn(async () => {
      const isNeeded = this.#holders.size > 0 && this.device.state === 'resumed'
      if (isNeeded === (this.#lock?.released === false)) return
      try {
        if (isNeeded) this.#lock = await navigator.wakeLock?.request('screen')
        else await this.#lock?.release()
      } catch (exception) {
        logWarning('The screen goes dark as usual', { exception }) // the battery is low, say
      }
    })
  }
}
