import { Clock, FakeClock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { type AppState, Device } from '#/platform/Device'
import { Host } from './Host'

/** Longer than a host gets for its sign: an answer that comes too late still ends its silence. */
const askLimitMs = 8000

/** Any answer will do, also that there is no such address. A service worker leaves this one alone. */
const askForSign = (origin: string): Promise<unknown> =>
  fetch(`${origin}/api/ping`, {
    method: 'HEAD',
    mode: 'no-cors',
    cache: 'no-store',
    credentials: 'omit',
    signal: AbortSignal.timeout(askLimitMs),
  })

/** Every host that the app talks to. All roads to servers ask here whether anybody answers, and tell what they hear. */
export class Hosts {
  static make = ({ get }: Services) => new Hosts(get(Clock), get(Device))

  readonly #hosts = new Map<string, Host>()
  readonly #listeners = new Set<() => void>()

  constructor(
    private readonly clock: Clock,
    private readonly device: Pick<Device, 'state' | 'onNetwork'>,
    private readonly ask = askForSign,
  ) {
    device.onNetwork(() => {
      for (const host of this.#hosts.values()) host.forget()
    })
  }

  /** The host of an address. */
  of(url: string | URL): Host {
    const { origin } = new URL(url)
    let host = this.#hosts.get(origin)
    if (!host) {
      host = new Host(origin, {
        clock: this.clock,
        isSeen: () => this.device.state === 'resumed',
        isNetworkAlive: (since) => [...this.#hosts.values()].some(({ heardAt }) => heardAt > since),
        ask: () => this.ask(origin),
        onReturn: () => {
          for (const listener of [...this.#listeners]) listener()
        },
      })
      this.#hosts.set(origin, host)
    }
    return host
  }

  /** Tells when a host that was silent answers again. */
  onReturn(listener: () => void): Off {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }
}

/** For tests: hosts that give a sign whenever they are asked for one, unless the test says otherwise. */
export class FakeHosts extends Hosts {
  constructor(
    clock: Clock = new FakeClock(),
    ask: (origin: string) => Promise<unknown> = async () => {},
    state: AppState = 'resumed',
  ) {
    super(clock, { state, onNetwork: () => () => {} }, ask)
  }
}
