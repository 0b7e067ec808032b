import { createContext, type MouseEvent, memo, type ReactNode, use, useEffect, useRef } from 'react'
import { useAfterDrawing, useLatest, useService, useStore } from '#/base/react'
import { GlobalRouteObserver } from './GlobalRouteObserver'
import { ignoreDoubleTaps } from './ignoreDoubleTaps'
import { Navigator, type Route } from './Navigator'
import styles from './NavigatorView.module.css'
import { RouteBoundary } from './RouteBoundary'

const RouteContext = createContext<Route | null>(null)

/** The route that the view lies in. */
export function useRoute(): Route {
  const route = use(RouteContext)
  if (!route) throw new Error('This view lies outside the navigator.')
  return route
}

/**
 * Tells whether the page lies on top. Whoever opens a page after waiting for something asks first: the learner may have gone
 * on meanwhile. Whoever closes its own uses `navigator.close(id)`, which leaves all others alone.
 */
export function useIsOnTop(): () => boolean {
  const navigator = useService(Navigator)
  const { id } = useRoute()
  return () => navigator.stack.at(-1)?.id === id
}

/** Runs when another page covers this one, and when it is uncovered again. */
export function useRouteEvents(events: { didPushNext?: () => void; didPopNext?: () => void }) {
  const observer = useService(GlobalRouteObserver)
  const { id } = useRoute()
  const latest = useLatest(events)
  useEffect(
    () =>
      observer.subscribe(id, {
        didPushNext: () => latest.current.didPushNext?.(),
        didPopNext: () => latest.current.didPopNext?.(),
      }),
    [observer, id, latest],
  )
}

/**
 * While the count is above 0, the back key calls this instead of closing the page. The page then counts down. A question comes
 * also before the page's own button closes it.
 */
export function useBackSteps(count: number, onBack: () => void, { isQuestion = false } = {}) {
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const latest = useLatest(onBack)
  useEffect(
    () => navigator.takeBackSteps(id, { count, onBack: () => latest.current(), isQuestion }),
    [navigator, id, count, latest, isQuestion],
  )
}

interface NavigatorViewProps {
  /** Shown in the place of a page that breaks. */
  brokenPage?: (error: unknown) => ReactNode
}

/** Draws the whole stack. Only what lies on top can be touched, focused and read aloud. */
export function NavigatorView({ brokenPage }: NavigatorViewProps) {
  const navigator = useService(Navigator)
  const routes = useStore(navigator, (state) => state.routes)
  const open = routes.filter((route) => !route.isLeaving)
  const top = open.at(-1)
  const lastPage = open.findLastIndex((route) => route.kind === 'page')
  useEffect(() => ignoreDoubleTaps(navigator), [navigator])

  return routes.map((route) => (
    <RouteView
      key={route.id}
      route={route}
      isCovered={route !== top}
      isOutOfSight={!route.isLeaving && open.indexOf(route) < lastPage}
      isFirst={route === routes[0]}
      onLeft={() => navigator.forget(route.id)}
      brokenPage={brokenPage}
    />
  ))
}

interface RouteViewProps {
  route: Route
  isCovered: boolean
  isOutOfSight: boolean
  isFirst: boolean
  onLeft: () => void
  brokenPage: NavigatorViewProps['brokenPage']
}

function RouteView({ route, isCovered, isOutOfSight, isFirst, onLeft, brokenPage }: RouteViewProps) {
  const view = useRef<HTMLDivElement>(null)
  const focused = useRef<{ readonly element: Element; readonly focusVisible: boolean }>(undefined)
  // "inert" gives all that lies in the page another style, so what covers it is drawn first.
  const wasCovered = useAfterDrawing(isCovered)
  const isInert = isCovered && wasCovered !== false
  const keepTapsOff = (event: MouseEvent) => {
    if (!isCovered || event.detail === 0) return // 0: the app itself presses a button there
    event.preventDefault()
    event.stopPropagation()
  }

  // The keyboard follows the stack: into what opens, and back to where it was when that closes.
  useEffect(() => {
    const element = view.current
    if (isCovered || !element) return
    const { element: last, focusVisible } = focused.current ?? {}
    // What a finger had tapped isn't framed now because something was typed since.
    const options = { preventScroll: true, focusVisible }
    if (last instanceof HTMLElement && element.contains(last)) last.focus(options)
    else if (!element.contains(document.activeElement)) element.focus({ preventScroll: true })
    const remember = ({ target }: FocusEvent) => {
      if (target instanceof Element)
        focused.current = { element: target, focusVisible: target.matches(':focus-visible') }
    }
    element.addEventListener('focusin', remember)
    return () => element.removeEventListener('focusin', remember)
  }, [isCovered])

  return (
    <div
      ref={view}
      className={styles.route}
      tabIndex={-1}
      inert={isInert}
      aria-hidden={(isCovered && !isInert) || route.isLeaving || undefined} // what leaves is no longer there for those who don't see it
      data-kind={route.kind}
      data-transition={isFirst && !route.isLeaving ? undefined : route.transition}
      data-leaving={route.isLeaving || undefined}
      data-out-of-sight={isOutOfSight || undefined}
      onClickCapture={keepTapsOff}
      onAnimationEnd={(event) => route.isLeaving && event.target === view.current && onLeft()}
    >
      <RouteContext value={route}>
        <RouteBoundary fallback={brokenPage}>
          <Content route={route} />
        </RouteBoundary>
      </RouteContext>
    </div>
  )
}

/** The stack changes often; what lies in it draws again only for reasons of its own. */
const Content = memo(({ route }: { route: Route }) => route.content)
