import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react'
import { useService } from '#/base/react'
import { Navigator } from '#/ui/navigator'
import styles from './Modal.module.css'

interface ModalProps {
  /** Names the pop-up for screen readers. */
  label: string
  /** Lies over the page below; any CSS colour. */
  barrierColor?: string
  /** For a tap beside the pop-up. */
  onTapOutside?: () => void
  placement?: 'center' | 'bottom'
  /** Styles the pop-up's own box. */
  className?: string
  style?: CSSProperties
  children: ReactNode
}

/**
 * The frame that all pop-ups share, to be opened with `navigator.open({ kind: 'popup', content: <Modal …> })`. The
 * navigator keeps everything below out of reach; this takes the focus in and closes on Escape as on the back key.
 */
export function Modal({ label, placement = 'center', className = '', style, children, ...barrier }: ModalProps) {
  const navigator = useService(Navigator)
  const dialog = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const route = dialog.current?.closest<HTMLElement>('[data-kind="popup"]')
    if (!route) return // drawn as a part of a page
    if (!route.contains(document.activeElement)) dialog.current?.focus({ preventScroll: true })
    const closeOnEscape = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || route.inert) return
      event.preventDefault()
      navigator.pop()
    }
    document.addEventListener('keydown', closeOnEscape)
    return () => document.removeEventListener('keydown', closeOnEscape)
  }, [navigator])

  return (
    <div className={styles.modal} data-placement={placement}>
      {/* biome-ignore lint/a11y: a way for fingers; Escape and the back key do the same */}
      <div
        className={styles.barrier}
        style={{ background: barrier.barrierColor }}
        onClick={() => barrier.onTapOutside?.()}
      />
      <div
        ref={dialog}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        className={`${styles.dialog} ${className}`}
        style={style}
      >
        {children}
      </div>
    </div>
  )
}
