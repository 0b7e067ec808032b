import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import type { FrameNews, FramePlayer } from './framePlayers'
import { SoundError } from './SoundPlayer'

const greetingMs = 250
/** A site that gives no sign of life for so long is blocked, or dead. */
const patienceMs = 5000

/** A player may open its site in another tab, but not in place of the app. */
export const frameSandbox =
  'allow-scripts allow-same-origin allow-forms allow-popups allow-popups-to-escape-sandbox allow-presentation'

/** The page of a player on another site. Messages count only if they come from this very frame and this site. */
export class SiteFrame {
  readonly element = document.createElement('iframe')
  readonly #origin: string
  readonly #end = new AbortController()
  readonly #ready = Promise.withResolvers<void>()
  #stopGreeting: Off = () => {}
  #stopWaiting: Off = () => {}
  #isLoaded = false
  #isHeard = false
  #isReady = false

  constructor(
    source: string,
    private readonly player: FramePlayer,
    private readonly clock: Pick<Clock, 'after' | 'every'>,
    private readonly onNews: (news: FrameNews) => void,
  ) {
    const address = new URL(source)
    for (const [name, value] of Object.entries(player.options)) address.searchParams.set(name, value)
    address.searchParams.set('origin', location.origin)
    this.#origin = address.origin
    const { element } = this
    element.src = address.href
    element.title = player.name
    element.setAttribute('sandbox', frameSandbox)
    element.allow = 'autoplay; encrypted-media; picture-in-picture; fullscreen'
    element.referrerPolicy = 'strict-origin-when-cross-origin' // YouTube's player wants to know where it is
  }

  /** Ends when the player hears what it is told, or when the frame is closed. Fails if the film can't be played. */
  async open(): Promise<void> {
    const { signal } = this.#end
    const hear = ({ source, origin, data }: MessageEvent) => {
      if (source !== this.element.contentWindow || origin !== this.#origin) return
      this.#isHeard = true
      this.#stopGreeting()
      this.#stopWaiting()
      this.#hear(this.player.read(data))
    }
    window.addEventListener('message', hear, { signal })
    this.#awaitSign()
    this.element.addEventListener('load', () => this.#greet())
    await this.#ready.promise.finally(() => this.#stopWaiting())
    this.#isReady = true
    for (const wish of this.player.wishes) this.send(wish)
  }

  /** Before it is ready, nobody hears it. */
  send(message: string) {
    if (this.#isReady) this.element.contentWindow?.postMessage(message, this.#origin)
  }

  close() {
    this.#end.abort()
    this.#stopGreeting()
    this.#ready.resolve()
    this.element.remove()
  }

  /** A page that comes slowly isn't dead. Once it is there, it has as long again to speak. */
  #awaitSign() {
    this.#stopWaiting()
    this.#stopWaiting = this.clock.after(patienceMs, () => {
      if (this.#isLoaded || !this.#isComing) this.#ready.reject(new SoundError('unreadable', 'The site is silent'))
    })
  }

  /** Until the site answers, an empty page stands in the frame. */
  get #isComing(): boolean {
    try {
      return this.element.contentWindow?.location.href !== 'about:blank'
    } catch {
      return true // foreign pages don't tell their address
    }
  }

  #greet() {
    const { greeting } = this.player
    this.#isLoaded = true
    if (this.#isHeard || this.#end.signal.aborted) return
    this.#awaitSign()
    if (greeting === undefined) return
    const greet = () => this.element.contentWindow?.postMessage(greeting, this.#origin)
    greet()
    this.#stopGreeting = this.clock.every(greetingMs, greet)
  }

  #hear(news: FrameNews) {
    if (news.isReady) this.#ready.resolve()
    if (news.status === 'failed') this.#ready.reject(new SoundError('unreadable', 'The site can’t play this film'))
    this.onNews(news)
  }
}
