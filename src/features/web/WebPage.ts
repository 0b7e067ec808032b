import type { Clock } from '#/base/Clock'
import { logDebug, logError } from '#/base/log'
import { Store } from '#/base/Store'
import { decideNavigation, type Redirect } from '#/model/links/decideNavigation'
import { type Caller, JsApi } from '#/model/links/JsApi'
import { launchExternalUrl } from '#/model/links/launchExternalUrl'
import type { PictureSaver } from '#/model/links/PictureSaver'
import { appScheme, forLog } from '#/model/links/productHosts'
import type { WebPageSource } from '#/model/links/WebPages'
import type { UserRepository } from '#/model/session/UserRepository'

interface State {
  /** The pages that were opened one out of the other; the last one shows. */
  readonly sources: readonly WebPageSource[]
  readonly title: string
  readonly isLoading: boolean
  readonly isToolbarVisible: boolean
  /** Whether the shown page has said that it can talk with the app. */
  readonly hasBridge: boolean
}

interface WebPageParts {
  readonly users: Pick<UserRepository, 'autoLogin'>
  readonly pictures: PictureSaver
  readonly clock: Pick<Clock, 'now' | 'ticks' | 'after'>
  readonly device: { open(address: string): boolean }
  readonly devMode: { readonly devModeEnable: boolean }
  readonly handleDeepLink: (link: string) => void
  readonly open: (address: string) => WebPageSource | undefined
  readonly alert: (message: string) => Promise<unknown>
  readonly close: (result: unknown) => void
}

/** Scripts like to try a link to another app in several ways at once. */
const launchPauseMs = 600

/** A web page that shows inside the app: where its links lead, and what its scripts ask for. */
export class WebPage extends Store<State> {
  readonly #jsApi: JsApi
  #lastLaunch = -Infinity
  #isClosing = false
  #isAlerting = false

  constructor(
    private readonly wish: { readonly url: string; readonly title: string; readonly redirect: Redirect },
    private readonly parts: WebPageParts,
  ) {
    const source = parts.open(wish.url)
    super({
      sources: source ? [source] : [],
      title: wish.title,
      isLoading: true,
      isToolbarVisible: true,
      hasBridge: false,
    })
    this.#jsApi = new JsApi({
      ...parts,
      launch: this.#launch,
      onToolbarVisible: (isToolbarVisible) => this.update({ isToolbarVisible }),
      onClosePage: this.close,
    })
  }

  readonly finishLoading = () => this.update({ isLoading: false })

  readonly goBack = () => {
    const { sources } = this.state
    if (sources.length > 1) this.#show(sources.slice(0, -1))
    else this.close()
  }

  readonly close = (result?: unknown) => {
    if (this.#isClosing) return
    this.#isClosing = true
    this.parts.close(result)
  }

  /** The first three are what a native web view would notice by itself; pages with our script tell it. */
  readonly answer = async (method: string, argument: unknown, caller: Caller): Promise<unknown> => {
    if (method === 'pageReady') return this.#greet(argument)
    if (method === 'pageNavigates') return this.#follow(String(argument))
    if (method === 'pageAlerts') return this.#alert(String(argument))
    return this.#jsApi.call(method, argument, caller)
  }

  #greet(title: unknown) {
    const isNamed = this.wish.title !== '' || typeof title !== 'string' || title === ''
    this.update({ hasBridge: true, ...(!isNamed && { title }) })
    return { isDebugging: this.parts.devMode.devModeEnable }
  }

  #follow(address: string) {
    const way = decideNavigation(address, this.wish.redirect)
    logDebug(`[HybridWebView] ${way}: ${forLog(address)}`)
    if (way === 'close') this.close(address)
    else if (way === 'app') this.parts.handleDeepLink(address)
    else if (way === 'stay') {
      const source = this.parts.open(address)
      if (source) this.#show([...this.state.sources, source])
    } else if (this.parts.clock.ticks() - this.#lastLaunch >= launchPauseMs) {
      this.#lastLaunch = this.parts.clock.ticks()
      if (!this.#launch(address)) logError(`Launch external app failed: ${forLog(address)}`)
    }
  }

  /** The next page doesn't go by the name of the last one. */
  #show(sources: readonly WebPageSource[]) {
    this.update({ sources, title: this.wish.title, isLoading: true, hasBridge: false })
  }

  readonly #launch = (address: string): boolean => {
    if (!address.toLowerCase().startsWith(appScheme)) return launchExternalUrl(address, this.parts.device.open)
    this.parts.handleDeepLink(address)
    return true
  }

  async #alert(message: string) {
    if (this.#isClosing || this.#isAlerting) return
    this.#isAlerting = true
    await this.parts.alert(message)
    this.#isAlerting = false
  }
}
