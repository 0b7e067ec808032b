import type { ReactNode } from 'react'
import { type Off, Store } from '#/base/Store'

export interface RouteSettings {
  /** The name it was opened by, its query included; null for what nobody looks for. */
  readonly name: string | null
  readonly arguments?: unknown
}

/** How a page comes in and leaves again. */
export type Transition = 'slide' | 'slideFromLeft' | 'fade'

export interface Route {
  readonly id: number
  /** A page hides all below it; a pop-up (dialog, sheet, menu) lies over the page, which stays in sight. */
  readonly kind: 'page' | 'popup'
  readonly settings: RouteSettings
  /** "none": it leaves under a page that takes its place. */
  readonly transition: Transition | 'none'
  readonly content: ReactNode
  /** Only its own buttons close it, not the back key. */
  readonly isHeld: boolean
  /** Closed, but still drawn until its motion has ended. */
  readonly isLeaving: boolean
}

/** What the opener holds: the way to close this very route, whatever lies above it by then, and its result. */
export interface OpenRoute<Result> {
  readonly id: number
  readonly result: Promise<Result | undefined>
  close(result?: Result): void
}

export interface RouteObserver {
  didPush?(route: Route, previous: Route | undefined): void
  didPop?(route: Route, previous: Route | undefined): void
  didRemove?(route: Route, previous: Route | undefined): void
  didReplace?(route: Route, old: Route | undefined): void
}

interface OwnSteps {
  count: number
  readonly onBack: () => void
  /** Whether they come before the page's own button closes it, too. */
  readonly isQuestion?: boolean
}

interface BackKey {
  follow(addresses: readonly string[]): void
  onBack(listener: (steps: number) => void): Off
}

interface OpenOptions<Result> {
  readonly kind?: Route['kind']
  readonly settings?: RouteSettings
  readonly transition?: Transition
  /** "replace" closes what lies on top, "clearStack" everything `above` the last page of that name. */
  readonly mode?: 'push' | 'replace' | 'clearStack'
  readonly above?: string
  readonly isHeld?: boolean
  readonly content: ReactNode | ((route: OpenRoute<Result>) => ReactNode)
}

interface NavigateOptions {
  readonly arguments?: unknown
  readonly clearStack?: boolean
  /** With `clearStack`: the page that stays, if it is open, with all below it. */
  readonly above?: string
  readonly replace?: boolean
  readonly transition?: Transition
}

/** Finds the page of a route name; a name that nobody knows gives the not-found page. */
export type BuildPage = (name: string, argument: unknown) => ReactNode

interface State {
  /** From the first page to what lies on top; those that are leaving are still among them. */
  readonly routes: readonly Route[]
}

/**
 * The stack of everything that is open. Pages stay alive while they are covered, give a result when they close, and share
 * the stack with dialogs, sheets and menus, so that the back key and the observers need to know one kind of thing.
 */
export class Navigator extends Store<State> {
  #lastId = 0
  #isTelling = false
  readonly #resolvers = new Map<number, (result: unknown) => void>()
  readonly #results = new Map<number, unknown>()
  readonly #ownSteps = new Map<number, OwnSteps>()

  constructor(
    private readonly backKey: BackKey,
    private readonly buildPage: BuildPage,
    private readonly observers: readonly RouteObserver[] = [],
  ) {
    super({ routes: [] })
    backKey.onBack((steps) => {
      for (let step = 0; step < steps; step++) this.#goBack()
      this.#tellBackKey()
    })
  }

  /** What is open, without what is leaving. */
  get stack(): readonly Route[] {
    return this.state.routes.filter((route) => !route.isLeaving)
  }

  /** The page in sight, whatever pop-ups lie over it. */
  get page(): Route | undefined {
    return this.stack.findLast(({ kind }) => kind === 'page')
  }

  open<Result = unknown>(options: OpenOptions<Result>): OpenRoute<Result> {
    const id = ++this.#lastId
    const open: OpenRoute<Result> = {
      id,
      result: new Promise((resolve) => this.#resolvers.set(id, resolve as (result: unknown) => void)),
      close: (result) => this.#close(id, result),
    }
    const route: Route = {
      id,
      kind: options.kind ?? 'page',
      settings: options.settings ?? { name: null },
      transition: options.transition ?? 'slide',
      content: typeof options.content === 'function' ? options.content(open) : options.content,
      isHeld: options.isHeld ?? false,
      isLeaving: false,
    }
    const before = this.stack
    const previous = before.at(-1)
    const kept = before.findLastIndex(({ settings }) => settings.name === options.above) + 1
    const closed =
      options.mode === 'clearStack' ? before.slice(kept) : options.mode === 'replace' ? before.slice(-1) : []
    // Of what is closed, the page in sight stays under the newcomer while that comes in.
    const page = closed.findLast(({ kind }) => kind === 'page')
    const others = this.state.routes.flatMap((other) => {
      if (other === page) return { ...page, isLeaving: true, transition: 'none' as const }
      return closed.includes(other) ? [] : other
    })
    this.update({ routes: [...others, route] })
    for (const other of closed) this.#resolve(other.id, undefined)

    if (options.mode === 'replace') this.#observe((observer) => observer.didReplace?.(route, previous))
    else {
      this.#observe((observer) => observer.didPush?.(route, previous))
      for (const other of closed) this.#observe((observer) => observer.didRemove?.(other, undefined))
    }
    this.#tellBackKey()
    return open
  }

  /** Closes what lies on top. The first page stays, and so does what is held. */
  pop(result?: unknown): void {
    const top = this.stack.at(-1)
    if (this.#ownSteps.get(top?.id ?? 0)?.isQuestion && this.#step()) return
    if (top && !top.isHeld && this.stack.length > 1) this.#close(top.id, result)
  }

  /** Closes this very route, for pages whose end comes from elsewhere than a tap on them. */
  close(id: number, result?: unknown): void {
    this.#close(id, result)
  }

  /** What the opener gets however the page is left, by the back key too. */
  setResult(id: number, result: unknown): void {
    this.#results.set(id, result)
  }

  /** Lets the back key move within a page for so many steps, before it closes it. */
  takeBackSteps(id: number, steps: OwnSteps): Off {
    this.#ownSteps.set(id, { ...steps })
    this.#tellBackKey()
    return () => {
      this.#ownSteps.delete(id)
      this.#tellBackKey()
    }
  }

  /** Opens a page by its route name, such as "/word?word=apple". */
  navigateTo<Result = unknown>(name: string, options: NavigateOptions = {}): Promise<Result | undefined> {
    return this.open<Result>({
      settings: { name, arguments: options.arguments },
      transition: options.transition,
      mode: options.clearStack ? 'clearStack' : options.replace ? 'replace' : 'push',
      above: options.above,
      content: this.buildPage(name, options.arguments),
    }).result
  }

  /** Opens a page that has no place in the route table; `routeName` lets others recognise it. */
  pushNewPage<Result = unknown>(page: ReactNode, options: { routeName?: string } = {}): Promise<Result | undefined> {
    return this.open<Result>({ content: page, settings: { name: options.routeName ?? null } }).result
  }

  popAndPushNewPage<Result = unknown>(page: ReactNode): Promise<Result | undefined> {
    return this.open<Result>({ content: page, mode: 'replace' }).result
  }

  /** Back to the home page, opening it over the first page when it isn't open yet. */
  popToRouteOrNavigate(): void {
    for (const { id, settings } of this.stack.slice(1).reverse()) {
      if (settings.name === '/home') break
      this.#close(id, undefined)
    }
    if (this.stack.at(-1)?.settings.name !== '/home') void this.navigateTo('/home')
  }

  /** The view tells when a leaving route has moved out of sight. */
  forget(id: number): void {
    this.update({ routes: this.state.routes.filter((route) => route.id !== id || !route.isLeaving) })
  }

  #goBack() {
    if (!this.#step()) this.pop()
  }

  /** Moves within the page on top. False when it has no more steps of its own. */
  #step(): boolean {
    const own = this.#ownSteps.get(this.stack.at(-1)?.id ?? 0)
    if (!own?.count) return false
    own.count--
    own.onBack()
    return true
  }

  #close(id: number, result: unknown) {
    const stack = this.stack
    const index = stack.findIndex((route) => route.id === id)
    const route = stack[index]
    if (!route) return
    const wasOnTop = index === stack.length - 1
    this.update({
      // Nobody sees a covered route leave.
      routes: wasOnTop
        ? this.state.routes.map((other) => (other === route ? { ...route, isLeaving: true } : other))
        : this.state.routes.filter((other) => other !== route),
    })
    this.#resolve(id, result)
    const previous = stack[index - 1]
    this.#observe((observer) => (wasOnTop ? observer.didPop?.(route, previous) : observer.didRemove?.(route, previous)))
    this.#tellBackKey()
  }

  #resolve(id: number, result: unknown) {
    this.#resolvers.get(id)?.(result ?? this.#results.get(id))
    this.#resolvers.delete(id)
    this.#results.delete(id)
  }

  #observe(tell: (observer: RouteObserver) => void) {
    for (const observer of this.observers) tell(observer)
  }

  /**
   * Once for all that opens and closes together: the browser moves through its history slowly, and a reload on the way
   * would open what lay there for a moment.
   */
  #tellBackKey() {
    if (this.#isTelling) return
    this.#isTelling = true
    queueMicrotask(() => {
      this.#isTelling = false
      this.backKey.follow(this.#addresses())
    })
  }

  /** A route opened by name alone gives the address, so that a reload opens it again; others keep the one below. */
  #addresses(): string[] {
    let address = '/'
    return this.stack.flatMap(({ id, settings }) => {
      if (settings.name?.startsWith('/') && settings.arguments === undefined) address = settings.name
      return Array<string>(1 + (this.#ownSteps.get(id)?.count ?? 0)).fill(address)
    })
  }
}
