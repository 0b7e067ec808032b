import { settings } from '#/base/settings'
import { serviceOrigin } from '#/data/network/domains'
import type { SmartHost } from '#/data/network/SmartHost'
import type { ServerConfig } from './ServerConfig'
import type { Site } from './Site'

interface Profile {
  readonly state: {
    readonly smartHost: SmartHost | null
    readonly appConfigInfo: { readonly serverConfig: ServerConfig }
  }
}

interface DevMode {
  readonly testBaseUrl: string | null
  readonly testWSUrl: string | null
}

/** The addresses of all services, worked out at each call, so that a change of the host holds from the next request on. */
export class AppConfig {
  constructor(
    private readonly site: Site,
    private readonly profile: Profile,
    private readonly devMode: DevMode,
  ) {}

  get baseUrl(): string {
    return this.devMode.testBaseUrl ?? `${this.#host('api')}/api`
  }

  get bffBaseUrl(): string {
    return this.devMode.testBaseUrl ?? `${this.#host('api')}/bff`
  }

  get voiceBaseUrl(): string {
    return this.devMode.testBaseUrl ?? `${this.#host('api')}/voices`
  }

  get supabaseBaseUrl(): string {
    return this.devMode.testBaseUrl ?? this.#host('data')
  }

  /** It names the app to the hosted backend and opens nothing. */
  get supabaseAnonKey(): string {
    return this.serverConfig.supabaseAnonKey?.trim() || settings.TAVRINO_DATA_KEY
  }

  get uploadBaseUrl(): string {
    return this.#host('upload')
  }

  get wsUrl(): string {
    return this.devMode.testWSUrl ?? `${this.#host('api').replace(/^http/, 'ws')}/ws`
  }

  get serverConfig(): ServerConfig {
    return this.profile.state.appConfigInfo.serverConfig
  }

  #host(service: 'api' | 'data' | 'upload'): string {
    const { domain, origin } = this.site
    if (domain) return serviceOrigin(service, this.profile.state.smartHost?.host ?? domain)
    return service === 'api' ? origin : `${origin}/${service}`
  }
}
