import { type CSSProperties, type ReactNode, useEffect, useId } from 'react'
import { createPortal } from 'react-dom'
import { useService, useStore } from '#/base/react'
import { type Off, Store } from '#/base/Store'
import { Navigator, type Route, useRoute } from '#/ui/navigator'
import styles from './VisualLayer.module.css'

/** Where a page wants to have a surface. */
interface Place {
  readonly of: string
  readonly anchor: string
  readonly routeId: number
}

interface State {
  /** The element in which all visual media lie. */
  readonly layer: HTMLElement | null
  readonly places: readonly Place[]
}

/** Knows the surfaces that outlive their pages, and the places that pages have for them. */
export class Stage extends Store<State> {
  static make = () => new Stage({ layer: null, places: [] })

  readonly hold = (layer: HTMLElement | null) => this.update({ layer })

  lay(place: Place): Off {
    this.update({ places: [...this.state.places, place] })
    return () => this.update({ places: this.state.places.filter((other) => other !== place) })
  }
}

/** Has to follow the pages in the document: only what is laid out before it can be an anchor. */
export function VisualLayer() {
  return <div ref={useService(Stage).hold} className={styles.layer} />
}

/** The pages that can be seen: the last one, with all that lies over it. */
function listInSight(routes: readonly Route[]): readonly Route[] {
  const open = routes.filter((route) => !route.isLeaving)
  return open.slice(
    Math.max(
      0,
      open.findLastIndex(({ kind }) => kind === 'page'),
    ),
  )
}

interface SurfaceProps {
  anchor: string | undefined
  routeId: number | undefined
  /** Lies below what pages draw over it. */
  isLasting?: boolean
  children: ReactNode
}

/** Lies over its place, and shrinks to a pixel while that is out of sight: so it plays on. */
function Surface({ anchor, routeId, isLasting, children }: SurfaceProps) {
  const layer = useStore(useService(Stage), (state) => state.layer)
  const navigator = useService(Navigator)
  const isOnTop = useStore(navigator, ({ routes }) => listInSight(routes).at(-1)?.id === routeId)
  const isInSight = useStore(navigator, ({ routes }) => listInSight(routes).some(({ id }) => id === routeId))
  if (!layer) return null
  return createPortal(
    <div
      className={styles.surface}
      style={{ '--anchor': anchor } as CSSProperties}
      inert={!isOnTop}
      data-lasting={isLasting}
      data-covered={!isInSight || undefined}
    >
      {children}
    </div>,
    layer,
  )
}

interface VisualProps {
  /** The lasting surface that is seen in this place, if one plays; the children lie over it. */
  of?: string
  children?: ReactNode
}

/**
 * The place in a page for video and embedded players. What is drawn here lies in the visual layer, over the place that this
 * takes in its page: a frame that is moved in the document would load anew.
 */
export function Visual({ of, children }: VisualProps) {
  const stage = useService(Stage)
  const { id: routeId } = useRoute()
  const anchor = `--visual-${useId().replace(/\W/g, '')}`
  useEffect(() => (of === undefined ? undefined : stage.lay({ of, anchor, routeId })), [stage, of, anchor, routeId])
  return (
    <>
      <div className={styles.placeholder} style={{ '--anchor': anchor } as CSSProperties} />
      {children && (
        <Surface anchor={anchor} routeId={routeId}>
          {children}
        </Surface>
      )}
    </>
  )
}

/**
 * A film that outlives its page, drawn outside of all pages. It is seen wherever a page has a `<Visual of={id} />` for it: of
 * several in the one on top, and without any it plays unseen.
 */
export function LastingSurface({ id, children }: { id: string; children: ReactNode }) {
  const stage = useService(Stage)
  const navigator = useService(Navigator)
  const places = useStore(stage, (state) => state.places)
  const routeId = useStore(
    navigator,
    ({ routes }) =>
      listInSight(routes).findLast((route) => places.some((place) => place.of === id && place.routeId === route.id))
        ?.id,
  )
  const place = places.findLast((other) => other.of === id && other.routeId === routeId)
  return (
    <Surface anchor={place?.anchor} routeId={routeId} isLasting>
      {children}
    </Surface>
  )
}
