import { settings } from '#/base/settings'

/** What the headers tell of app, phone and learner. */
export interface HeaderFacts {
  /** The app's version name. */
  readonly version: string
  readonly packageName: string
  readonly platform: string
  readonly platformVersion: string
  readonly model: string
  readonly deviceId: string
  readonly timeZone: { readonly name: string; readonly offset: string }
  readonly userAgent: string
  /** The interface language; null until the app first shows something. */
  readonly requestLocale: string | null
  readonly dbLanguage: string
  readonly pronunciationMode: string
  readonly pushTagId?: string | null
  /** The country of the chosen API host. */
  readonly country?: string | null
}

/** Headers can't carry every character, and a request with one of the others would never leave: some phones have a Chinese name. */
export const headerText = (text: string) => text.toWellFormed().replace(/[^ -~]+/g, encodeURIComponent)

/** The headers that go with every request to the services. */
export class NetworkAPIHeader {
  constructor(
    private readonly facts: () => HeaderFacts,
    private readonly clock: { now(): number },
  ) {}

  /** As of this moment. No page can set "User-Agent": the browser sends its own, which is the same text. */
  get data(): Record<string, string> {
    const facts = this.facts()
    const headers = {
      'App-Version': facts.version,
      Platform: facts.platform,
      'Platform-Version': facts.platformVersion,
      Model: facts.model,
      'Device-Id': facts.deviceId,
      'Bundle-Id': facts.packageName,
      Timezone: facts.timeZone.name,
      'Timezone-Offset': facts.timeZone.offset,
      'User-Agent': facts.userAgent,
      Timestamp: String(this.clock.now()),
      'Accept-Language': facts.requestLocale ?? '',
      'Dict-Language': facts.dbLanguage,
      Gender: facts.pronunciationMode,
      PushTagId: facts.pushTagId ?? '',
      Country: facts.country ?? '',
      'Release-Channel': settings.TAVRINO_RELEASE_CHANNEL,
    }
    return Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, headerText(value)]))
  }

  /** The ones that a page may add to a request. */
  get settable(): Record<string, string> {
    const { 'User-Agent': _, ...headers } = this.data
    return headers
  }
}
