import {
  type CSSProperties,
  type FocusEvent,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { flickSpeed, swallowClick, useSidewaysDrag } from '#/ui/gesture'
import styles from './SwipeRow.module.css'
import { scrollerOf } from './scrollerOf'

export interface SwipeAction {
  readonly label: string
  readonly icon: ReactNode
  /** The button's own colour, under a white label. */
  readonly color: string
  readonly onTap: () => void
}

interface SwipeRowProps {
  /** What a swipe uncovers, in the order of reading. A row without actions stays put. */
  actions: readonly SwipeAction[]
  /** How much of the row the uncovered actions take, from 0 to 1. */
  paneShare?: number
  className?: string
  children: ReactNode
}

/**
 * A row that is swiped towards its start and uncovers actions at its end. A touch elsewhere, scrolling or the chosen
 * action closes it, so that a list never has two open rows. The keyboard and screen readers find the actions behind it.
 */
export function SwipeRow(row: SwipeRowProps) {
  const hasActions = row.actions.length > 0
  // A row that loses its actions, as while rows are chosen, stays the same element, or the focus in it would be lost.
  const [hadActions, setHadActions] = useState(hasActions)
  if (hasActions && !hadActions) setHadActions(true)
  return hadActions ? <Row {...row} /> : <div className={row.className}>{row.children}</div>
}

function Row({ actions, paneShare = actions.length > 1 ? 0.8 : 0.5, className = '', children }: SwipeRowProps) {
  // Of most rows nobody ever uncovers the actions: until then they are only there by name.
  const [status, setStatus] = useState<'untouched' | 'closed' | 'open'>('untouched')
  const areDrawn = status !== 'untouched'
  const hasActions = actions.length > 0
  const isOpen = status === 'open' && hasActions
  const row = useRef<HTMLDivElement>(null)
  const slider = useRef<HTMLDivElement>(null)
  const pane = useRef<HTMLDivElement>(null)

  const drag = useSidewaysDrag({
    isEnabled: hasActions,
    accepts: (distance) => isOpen || distance < 0,
    onDrag({ isLast, distance, velocity }) {
      if (!areDrawn) flushSync(() => setStatus('closed')) // from now on their width counts
      if (!slider.current || !pane.current) return
      const width = pane.current.offsetWidth
      const uncovered = (isOpen ? width : 0) - distance
      slider.current.toggleAttribute('data-dragged', !isLast)
      if (isLast) {
        slider.current.style.removeProperty('--swipe-uncovered')
        setStatus((Math.abs(velocity) > flickSpeed ? velocity < 0 : uncovered > width / 2) ? 'open' : 'closed')
      } else {
        const beyond = Math.max(0, uncovered - width)
        slider.current.style.setProperty('--swipe-uncovered', `${Math.max(0, uncovered - beyond * 0.75)}px`)
      }
    },
  })

  useEffect(() => {
    if (isOpen && row.current) return closeOnLeaving(row.current, () => setStatus('closed'))
  }, [isOpen])

  const closeOnTap = (event: MouseEvent) => {
    if (!isOpen || pane.current?.contains(event.target as Node)) return
    event.preventDefault()
    event.stopPropagation()
    setStatus('closed')
  }
  const followKeyboard = ({ target }: FocusEvent) => {
    if (pane.current?.contains(target) && target.matches(':focus-visible')) setStatus('open')
    else if (isOpen && target.matches(':focus-visible')) setStatus('closed')
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: fingers swipe it, and its buttons do the rest
    <div {...drag()} ref={row} className={`${styles.row} ${className}`} onFocus={followKeyboard}>
      <div
        ref={slider}
        className={styles.slider}
        style={
          areDrawn
            ? ({ '--pane': `${Math.max(paneShare, shareForWords(actions)) * 100}%` } as CSSProperties)
            : undefined
        }
        data-open={isOpen || undefined}
        onClickCapture={closeOnTap}
      >
        {children}
        <div ref={pane} className={areDrawn ? styles.pane : styles.names}>
          {actions.map(({ label, icon, color, onTap }) => (
            <button
              key={label}
              type="button"
              aria-label={label}
              className={areDrawn ? styles.action : undefined}
              style={
                areDrawn
                  ? ({ backgroundColor: color, '--longest-word': longestWord(label) } as CSSProperties)
                  : undefined
              }
              onClick={() => {
                setStatus('closed')
                onTap()
              }}
            >
              {areDrawn && icon}
              {areDrawn && <span className={styles.label}>{label}</span>}
            </button>
          ))}
        </div>
      </div>
    </div>
  )
}

/** "Verschieben, Bearbeiten, Kopieren, Löschen" need more of the row than "Move, Edit, Copy, Delete". */
const shareForWords = (actions: readonly SwipeAction[]) =>
  Math.min(0.95, 0.026 * actions.reduce((letters, { label }) => letters + longestWord(label), 0))

const longestWord = (text: string) => Math.max(...text.split(/\s/).map(({ length }) => length))

function closeOnLeaving(row: Element, close: () => void) {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const scroller = scrollerOf(row)
  const isIn = (view: Element, { target }: Event) => target instanceof Node && view.contains(target)
  const closeOnTouch = (event: Event) => {
    if (isIn(row, event)) return
    // The touch that puts a row away does nothing else in its list.
    if (isIn(scroller, event)) swallowClick()
    close()
  }
  const closeOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.preventDefault() // a sheet around it stays
    close()
  }
  document.addEventListener('pointerdown', closeOnTouch, options)
  document.addEventListener('focusin', (event) => !isIn(row, event) && close(), options)
  document.addEventListener('scroll', ({ target }) => target === scroller && close(), options)
  document.addEventListener('keydown', closeOnEscape, options)
  return () => listening.abort()
}
