import type { Services } from '#/base/Services'
import type { DevModeProfile } from './DevModeProfile'
import { ProfileSlice } from './ProfileSlice'
import { ProfileStore } from './ProfileStore'

/** The developer's switches. All of them rest while developer mode is off, whatever is stored. */
export class DevMode extends ProfileSlice<DevModeProfile> {
  static make = ({ get }: Services) => new DevMode(get(ProfileStore))

  constructor(profile: ProfileStore) {
    super(profile, ({ devModeProfile }) => devModeProfile)
  }

  get devModeEnable(): boolean {
    return this.state.devModeEnable
  }

  get testServerEnable(): boolean {
    return this.devModeEnable && this.state.testServerEnable
  }

  /** Takes the place of all addresses but that of uploads. */
  get testBaseUrl(): string | null {
    const server = this.#testServer
    if (!server || /^https?:\/\//.test(server)) return server
    return getSibling(server, 'http', '/api') ?? `https://${server}/api`
  }

  get testWSUrl(): string | null {
    const server = this.#testServer
    if (!server || /^wss?:\/\//.test(server)) return server
    return getSibling(server, 'ws', '/ws') ?? `wss://${server}/ws`
  }

  get proxyEnable(): boolean {
    return this.devModeEnable && this.state.proxyEnable
  }

  get proxy(): string | null {
    const { proxyHostname, proxyPort } = this.state
    return this.proxyEnable && proxyHostname && proxyPort ? `PROXY ${proxyHostname}:${proxyPort}` : null
  }

  /** The button over every page that opens the log. */
  get showFloatingButton(): boolean {
    return this.devModeEnable && this.state.showFloatingButton
  }

  /** Also shows or hides the button; switching off forgets the test server. */
  async setDevModeEnable(devModeEnable: boolean): Promise<void> {
    const rest = devModeEnable ? {} : { testServerEnable: false, testServer: null }
    await this.#change({ devModeEnable, showFloatingButton: devModeEnable, ...rest })
  }

  /** Without `enable`, the switch stays as it is. */
  async setTestServer({ enable, server }: { enable?: boolean; server?: string | null }): Promise<void> {
    const testServerEnable = enable ?? this.state.testServerEnable
    await this.#change({ testServerEnable, testServer: emptyToNull(server) })
  }

  async setProxy(host: string | null, port: string | null, { enable }: { enable?: boolean } = {}): Promise<void> {
    const proxyEnable = enable ?? this.state.proxyEnable
    await this.#change({ proxyEnable, proxyHostname: emptyToNull(host), proxyPort: emptyToNull(port) })
  }

  async setFloatingButton(showFloatingButton: boolean): Promise<void> {
    await this.#change({ showFloatingButton })
  }

  get #testServer(): string | null {
    return this.testServerEnable ? this.state.testServer : null
  }

  #change(change: Partial<DevModeProfile>): Promise<boolean> {
    return this.profile.change({ devModeProfile: { ...this.state, ...change } })
  }
}

const emptyToNull = (text: string | null | undefined) => (text?.trim() ? text : null)

/** Of a whole address, that of the same host's other service: "http://host/api" and "ws://host/ws" belong together. */
function getSibling(address: string, scheme: 'http' | 'ws', path: string): string | null {
  const [, secure, host] = /^(?:http|ws)(s?):\/\/([^/]+)/.exec(address) ?? []
  return host ? `${scheme}${secure}://${host}${path}` : null
}
