import { type CSSProperties, type ReactNode, useId } from 'react'
import { createPortal } from 'react-dom'
import { useService, useStore } from '#/base/react'
import { ValueStore } from '#/base/Store'
import { Navigator, useRoute } from '#/ui/navigator'
import styles from './VisualLayer.module.css'

/** The element in which all visual media lie. */
export class VisualRoom extends ValueStore<HTMLElement | null> {
  static make = () => new VisualRoom(null)

  readonly hold = (element: HTMLElement | null) => {
    this.value = element
  }
}

/** Has to follow the pages in the document: only what is laid out before it can be an anchor. */
export function VisualLayer() {
  return <div ref={useService(VisualRoom).hold} className={styles.layer} />
}

/**
 * Video and embedded players. What is drawn here lies in the visual layer, over the place that this takes in its page: a
 * frame that is moved in the document would load anew. While another page covers that place it shrinks to a pixel and
 * plays on.
 */
export function Visual({ children }: { children: ReactNode }) {
  const layer = useStore(useService(VisualRoom), (state) => state.value)
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const isOnTop = useStore(navigator, ({ routes }) => routes.findLast((route) => !route.isLeaving)?.id === id)
  const isInSight = useStore(navigator, ({ routes }) => {
    const open = routes.filter((route) => !route.isLeaving)
    const place = open.findIndex((route) => route.id === id)
    return place >= 0 && place >= open.findLastIndex((route) => route.kind === 'page')
  })
  const anchor = { '--anchor': `--visual-${useId().replace(/\W/g, '')}` } as CSSProperties
  return (
    <>
      <div className={styles.placeholder} style={anchor} />
      {layer &&
        createPortal(
          <div className={styles.surface} style={anchor} inert={!isOnTop} data-covered={!isInSight || undefined}>
            {children}
          </div>,
          layer,
        )}
    </>
  )
}
