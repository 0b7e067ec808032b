import { string } from 'valibot'
import { log } from '#/base/log'
import { type Off, Store } from '#/base/Store'
import { list, read } from '#/base/schema'
import type { Preferences } from '#/platform/Preferences'
import { DeepLinkResolver, type StudyLink } from './DeepLinkResolver'
import { getStartLink } from './getStartLink'
import { forLog } from './productHosts'

interface State {
  /** What a link asks for that only the home page can open, until it does. */
  readonly pending: StudyLink | null
}

interface Navigator {
  navigateTo(name: string): unknown
  popToRouteOrNavigate(): void
}

/** Addresses of pages that tell more of the app than learners should see. */
const developerPages = /^\/(dev|log|network-diagnostics)(?![\w-])/i

/** The addresses at which the app starts for no page in particular. */
const ordinary = /^\/(home|welcome.*)?$/

/** What the app was started for, while a new learner still answers questions. */
const keptKey = 'first_address'

/** The links by which the learner came, until somebody wants to know. On a slow network the page may be loaded anew before. */
const arrivalsKey = 'arrivals'

/** Opens what links into the app ask for, whether they come from outside or from the app's own pages. */
export class DeepLinkService extends Store<State> {
  #openStudyLink: ((link: StudyLink) => void) | undefined
  #tellArrival = (link: string): void => {
    if (/[?#]/.test(link)) this.preferences.setJson(arrivalsKey, [...this.#arrivals, link]) // others tell nothing
  }

  /** @param hosts whose web links belong to the app. */
  constructor(
    private readonly navigator: Navigator,
    private readonly devMode: { readonly devModeEnable: boolean },
    private readonly hosts: readonly string[],
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'getJson' | 'setJson' | 'remove'>,
    /** Whether the app has a page at this address. */
    private readonly hasPage: (address: string) => boolean = () => true,
  ) {
    super({ pending: null })
  }

  /** Whether the link leads into the app. Web addresses that are no page of it are pages of the web. */
  isAppLink(link: string): boolean {
    const action = DeepLinkResolver.resolve(link, this.hosts)
    if (action.type !== 'route' || !/^https?:/i.test(link)) return action.type !== 'ignore'
    return DeepLinkResolver.matchSupportedRoute(action.routePath, action.params) !== undefined
  }

  /** Whether nobody but a developer gets to this page by a link. */
  isHidden(address: string): boolean {
    return developerPages.test(address) && !this.devMode.devModeEnable
  }

  /** Tells of each link that leads into the app, also of those before. */
  onArrival(listener: (link: string) => void) {
    this.#tellArrival = listener
    const links = this.#arrivals
    this.preferences.remove(arrivalsKey)
    for (const link of links) listener(link)
  }

  /**
   * Opens what the address names with which the app was started: a reload comes back to where the learner was. One that names
   * nothing leads home.
   */
  openStart(address: URL) {
    const link = getStartLink(address)
    const page = address.pathname + address.search
    if (!link) this.#tellArrival(address.href)
    if (link) this.handleDeepLink(link)
    else if (!ordinary.test(address.pathname) && !this.isHidden(page) && this.hasPage(page))
      this.navigator.navigateTo(page)
  }

  /** For a learner who is asked something first. Kept on the phone, as the page may be loaded anew meanwhile. */
  keepStart(address: URL) {
    const link = getStartLink(address)
    this.#tellArrival(link ?? address.href)
    if (link || !ordinary.test(address.pathname)) this.preferences.set(keptKey, address.href)
  }

  /** Whether something that was shared waits for a new learner. */
  get isShareKept(): boolean {
    const address = this.preferences.get(keptKey)
    const link = address && getStartLink(new URL(address))
    return Boolean(link) && DeepLinkResolver.resolve(`${link}`, this.hosts).type === 'study'
  }

  openKeptStart() {
    const address = this.preferences.get(keptKey)
    this.preferences.remove(keptKey)
    if (address !== undefined) this.openStart(new URL(address))
  }

  readonly handleDeepLink = (link: string): void => {
    log(`handleDeepLink....link:${forLog(link)}`)
    this.#tellArrival(link)
    const action = DeepLinkResolver.resolve(link, this.hosts)
    if (action.type === 'ignore') return
    this.update({ pending: action.type === 'study' ? action.link : null }) // the newest link holds
    if (action.type === 'route') this.#openRoute(action.routePath, action.params)
    else if (action.type === 'openHome' || !this.#openStudyLink) this.#openHome()
    else this.processPendingLinks()
  }

  /** The home page opens study content from now on, beginning with what is waiting. */
  onStudyLink(open: (link: StudyLink) => void): Off {
    this.#openStudyLink = open
    this.processPendingLinks()
    return () => {
      if (this.#openStudyLink === open) this.#openStudyLink = undefined
    }
  }

  /** Whether something was waiting and is opened now. */
  processPendingLinks(): boolean {
    const { pending } = this.state
    if (!pending || !this.#openStudyLink) return false
    this.update({ pending: null })
    this.#openStudyLink(pending)
    return true
  }

  get #arrivals(): readonly string[] {
    const kept = read(list(string()), this.preferences.getJson(arrivalsKey))
    return kept.ok ? kept.value : []
  }

  #openRoute(name: string, params: URLSearchParams) {
    const route = DeepLinkResolver.matchSupportedRoute(name, params)
    const isHidden = route && this.isHidden(route)
    if (!route || isHidden) log(`Unknown route: ${name}`)
    if (!route || isHidden || route === '/home') return this.#openHome()
    const query = params.toString().replaceAll('+', '%20')
    this.navigator.navigateTo(query ? `${route}?${query}` : route)
  }

  #openHome() {
    this.navigator.popToRouteOrNavigate()
  }
}
