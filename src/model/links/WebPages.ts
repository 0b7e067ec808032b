import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { canReachPage } from '#/data/network/canReachPage'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Device } from '#/platform/Device'
import type { Caller } from './JsApi'
import { productHosts } from './productHosts'

interface Policies {
  readonly privacyPolicyUrl: string
  readonly userProtocolUrl: string
}

/** A web page as a frame loads it. */
export interface WebPageSource {
  /** As the link has it. */
  readonly address: string
  readonly src: string
  /** What the frame lets it do. */
  readonly sandbox: string
  /** A page of the app or of the product. Any other always says whose it is. */
  readonly isOwn: boolean
  /** Proves that a message comes from this very page: one that has no origin of its own can't be known otherwise. */
  readonly key: string | undefined
}

interface Look {
  readonly theme: 'light' | 'dark'
  readonly language: string
  readonly isScripted: boolean
}

/** Which web pages the app shows, and whom it trusts among them. */
export class WebPages {
  static make = ({ get }: Services) =>
    new WebPages(
      get(Device).address.origin,
      () => get(ProfileStore).state.appConfigInfo,
      (address) => canReachPage(address, get(Clock)),
    )

  constructor(
    private readonly origin: string,
    private readonly policies: () => Policies,
    /** Whether anybody answers at an address. */
    readonly canReach: (address: string) => Promise<boolean>,
  ) {}

  /** Nothing for addresses that are no web page. "asset://assets/…" is a file of the app. */
  open(address: string, look: Look): WebPageSource | undefined {
    const isAsset = address.startsWith('asset://')
    const whole = isAsset ? `${this.origin}/${address.slice('asset://'.length)}` : address
    const url = URL.canParse(whole) ? new URL(whole) : undefined
    if (!url || !/^https?:$/.test(url.protocol)) return undefined

    const isSameOrigin = url.origin === this.origin
    const key = isSameOrigin && this.#isOwnFile(url) ? crypto.randomUUID() : undefined
    if (!isAsset) url.searchParams.set('theme', look.theme)
    const isOwn = key !== undefined || (!isSameOrigin && this.#isProduct(url.origin))
    if (isOwn) url.searchParams.set('lang', look.language)
    if (key) url.searchParams.set('bridge', key)
    // A page of the app's own origin that kept it could read all that the app stores.
    const rights = isSameOrigin
      ? []
      : ['allow-same-origin', 'allow-forms', 'allow-popups', 'allow-popups-to-escape-sandbox']
    return {
      address,
      src: url.href,
      isOwn,
      key,
      sandbox: [...(look.isScripted ? ['allow-scripts'] : []), ...rights].join(' '),
    }
  }

  /** Who sent a message out of the frame. The frame may show another page by now than the one that it was opened with. */
  identify(origin: string, key: unknown, source: WebPageSource): Caller {
    const hasKey = origin === 'null' && source.key !== undefined && key === source.key
    return { origin, isOwn: hasKey || (origin !== this.origin && this.#isProduct(origin)) }
  }

  #isProduct(origin: string): boolean {
    if (!URL.canParse(origin)) return false
    const { protocol, host, hostname } = new URL(origin)
    const isSafe = protocol === 'https:' || /(^|\.)localhost$/.test(hostname)
    return isSafe && productHosts.includes(host)
  }

  /** Of the same origin are also files that learners sent, so that alone proves nothing. */
  #isOwnFile({ pathname, origin }: URL): boolean {
    const { privacyPolicyUrl, userProtocolUrl } = this.policies()
    return pathname.startsWith('/assets/') || [privacyPolicyUrl, userProtocolUrl].includes(origin + pathname)
  }
}
