import type { Off } from '#/base/Store'

export type AppState = 'resumed' | 'hidden' | 'paused' | 'detached'
export type NetworkKind = 'wifi' | 'mobile' | 'other' | 'none'

export interface DeviceFacts {
  readonly platformVersion: string
  readonly model: string
}

/** What the phone tells of itself: whether the app is seen, the network, languages, brightness, time zone. */
export abstract class Device {
  abstract readonly state: AppState
  abstract onState(listener: (state: AppState) => void): Off
  abstract readonly network: NetworkKind
  /** The learner has asked the browser to load no more than is needed. */
  abstract readonly isSavingData: boolean
  abstract onNetwork(listener: (network: NetworkKind) => void): Off
  /** The learner's languages as the browser writes them, the preferred one first. */
  abstract readonly languages: readonly string[]
  abstract readonly isDark: boolean
  abstract onDark(listener: (isDark: boolean) => void): Off
  abstract readonly userAgent: string
  /** The address that the page has now. */
  abstract readonly address: URL
  abstract timeZone(): { readonly name: string; readonly offset: string }
  abstract facts(): Promise<DeviceFacts>
  /** Whether the learner has just tapped: without that, browsers open no other app. */
  abstract readonly isTapped: boolean
  /** Opens an address outside the app; false when nothing can open it. */
  abstract open(address: string): Promise<boolean>
  /** Starts the app afresh, from its first page. */
  abstract restart(): void
  /** The same at the present address. */
  abstract reload(): void
  /** Colours the system's bars around the app. */
  abstract barColour(css: string): void
}

interface Connection extends EventTarget {
  readonly type?: string
  readonly saveData?: boolean
}

interface UserAgentData {
  getHighEntropyValues(hints: string[]): Promise<{ model?: string; platformVersion?: string }>
}

/** What a link could have the browser run or show in the app's name, instead of handing it to an app. */
const runByBrowser = /^(javascript|vbscript|data|file|blob|filesystem|about|view-source|chrome[\w-]*|edge|devtools):/i

const patienceMs = 1500
const stepMs = 100

/** Whether another app comes, or the browser's question whether it may. No browser tells that none has. */
async function hasLeft(): Promise<boolean> {
  for (let waitedMs = 0; waitedMs < patienceMs; waitedMs += stepMs) {
    await new Promise((resolve) => setTimeout(resolve, stepMs))
    if (document.hidden || !document.hasFocus()) return true
  }
  return false
}

export class BrowserDevice extends Device {
  get state(): AppState {
    return document.visibilityState === 'visible' ? 'resumed' : 'paused'
  }

  onState(listener: (state: AppState) => void): Off {
    const visibility = () => {
      if (document.visibilityState === 'visible') return listener('resumed')
      listener('hidden')
      listener('paused')
    }
    // A page that may come back from the browser's page cache hasn't ended.
    const hide = (event: PageTransitionEvent) => !event.persisted && listener('detached')
    document.addEventListener('visibilitychange', visibility)
    window.addEventListener('pagehide', hide)
    return () => {
      document.removeEventListener('visibilitychange', visibility)
      window.removeEventListener('pagehide', hide)
    }
  }

  get #connection(): Connection | undefined {
    return (navigator as { connection?: Connection }).connection
  }

  get network(): NetworkKind {
    if (!navigator.onLine) return 'none'
    const type = this.#connection?.type
    return type === 'wifi' ? 'wifi' : type === 'cellular' ? 'mobile' : 'other'
  }

  get isSavingData() {
    return this.#connection?.saveData === true
  }

  onNetwork(listener: (network: NetworkKind) => void): Off {
    const changed = () => listener(this.network)
    const connection = this.#connection
    window.addEventListener('online', changed)
    window.addEventListener('offline', changed)
    connection?.addEventListener('change', changed)
    return () => {
      window.removeEventListener('online', changed)
      window.removeEventListener('offline', changed)
      connection?.removeEventListener('change', changed)
    }
  }

  get languages() {
    return navigator.languages
  }

  get #darkScheme() {
    return window.matchMedia('(prefers-color-scheme: dark)')
  }

  get isDark() {
    return this.#darkScheme.matches
  }

  onDark(listener: (isDark: boolean) => void): Off {
    const scheme = this.#darkScheme
    const changed = () => listener(scheme.matches)
    scheme.addEventListener('change', changed)
    return () => scheme.removeEventListener('change', changed)
  }

  get userAgent() {
    return navigator.userAgent
  }

  get address() {
    return new URL(location.href)
  }

  timeZone() {
    const minutes = -new Date().getTimezoneOffset()
    const two = (value: number) => String(Math.floor(value)).padStart(2, '0')
    const offset = `${minutes < 0 ? '-' : '+'}${two(Math.abs(minutes) / 60)}:${two(Math.abs(minutes) % 60)}`
    return { name: Intl.DateTimeFormat().resolvedOptions().timeZone, offset }
  }

  async facts(): Promise<DeviceFacts> {
    const data = (navigator as { userAgentData?: UserAgentData }).userAgentData
    const values = await data?.getHighEntropyValues(['model', 'platformVersion'])
    return { platformVersion: values?.platformVersion ?? '', model: values?.model ?? '' }
  }

  get isTapped() {
    return navigator.userActivation?.isActive ?? true
  }

  async open(address: string): Promise<boolean> {
    const isForBrowser = /^(https?|mailto|tel):/i.test(address)
    const isForApp = /^[a-z][a-z\d+.-]*:/i.test(address) && !runByBrowser.test(address) && this.isTapped
    if (!isForBrowser && !isForApp) return false
    const link = document.createElement('a')
    link.href = address
    link.target = isForBrowser ? '_blank' : '_self' // the page stays where another app takes the link
    link.rel = 'noopener noreferrer'
    link.click()
    return isForBrowser || hasLeft()
  }

  restart() {
    location.replace('/')
  }

  reload() {
    location.reload()
  }

  barColour(css: string) {
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', css)
  }
}
