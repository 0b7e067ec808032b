import { type ReactNode, useEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { useSprintf } from '#/i18n/react'
import { useOwnDrag } from '#/ui/gesture'
import { Icon } from '#/ui/icon'
import { animate } from '#/ui/motion'
import { HeldRow } from './HeldRow'
import { HiddenButton } from './HiddenButton'
import styles from './SortableList.module.css'
import { scrollerOf } from './scrollerOf'

interface SortableListProps<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string | number
  /** The row at `from` now belongs at `to`, as the list stands after the move. */
  onMove: (from: number, to: number) => void
  /** What picks a row up: holding it for a moment, or the `SortHandle` in it. */
  dragBy?: 'holding' | 'handle'
  isEnabled?: boolean
  children: (item: Item, index: number) => ReactNode
}

const holdMs = 350
/** From here on, the browser leaves out what isn't in sight. */
const longList = 100

/** A list that the learner puts in order. */
export function SortableList<Item>(list: SortableListProps<Item>) {
  const { items, keyOf, onMove, dragBy = 'holding', isEnabled = true } = list
  const sprintf = useSprintf()
  const view = useRef<HTMLUListElement>(null)
  const held = useRef<HeldRow>(null)

  const drag = useOwnDrag({
    enabled: isEnabled,
    delay: dragBy === 'holding' ? holdMs : 0,
    accepts({ event, target }) {
      if (dragBy === 'handle') return target instanceof Element && Boolean(target.closest(`.${styles.handle}`))
      // A finger that moves before its time scrolls or swipes; the mouse has other ways to do that.
      return event.type === 'pointerdown' || (event as PointerEvent).pointerType === 'mouse'
    },
    onDrag({ first, last, canceled, target, initial: [, start], xy: [, finger] }) {
      if (!view.current) return
      if (first) {
        const rows = [...view.current.children] as HTMLElement[]
        const row = rows.find((other) => other.contains(target as Node))
        if (row) held.current = new HeldRow(rows, row, scrollerOf(view.current), start)
      }
      held.current?.follow(finger)
      if (last) drop(canceled)
    },
  })

  const drop = (isCanceled: boolean) => {
    const row = held.current
    if (!row) return
    held.current = null
    const top = () => row.element.getBoundingClientRect().top
    const before = top()
    row.release()
    // When the list has changed meanwhile, its numbers mean other rows.
    const isSameList = view.current?.children[row.from] === row.element
    if (!isCanceled && isSameList && row.to !== row.from) flushSync(() => onMove(row.from, row.to))
    const settle = { translate: [`0 ${before - top()}px`, '0 0'], zIndex: [1, 1] }
    animate(row.element, settle, { duration: 200, easing: 'ease-out' })
  }

  useEffect(() => {
    // Only a listener that may refuse keeps the browser from scrolling with the row in hand.
    const keepStill = (event: TouchEvent) => held.current && event.cancelable && event.preventDefault()
    const element = view.current
    element?.addEventListener('touchmove', keepStill, { passive: false })
    return () => {
      element?.removeEventListener('touchmove', keepStill)
      held.current?.release()
    }
  }, [])

  return (
    <ul
      {...drag()}
      ref={view}
      className={styles.list}
      data-sortable={isEnabled || undefined}
      data-long={items.length > longList || undefined}
      onContextMenu={(event) => held.current && event.preventDefault()}
    >
      {items.map((item, index) => (
        <li key={keyOf(item)} className={styles.row}>
          {list.children(item, index)}
          {isEnabled && index > 0 && (
            <HiddenButton onClick={() => onMove(index, index - 1)}>{sprintf('Move Up')}</HiddenButton>
          )}
          {isEnabled && index < items.length - 1 && (
            <HiddenButton onClick={() => onMove(index, index + 1)}>{sprintf('Move Down')}</HiddenButton>
          )}
        </li>
      ))}
    </ul>
  )
}

/** Picks up the row that it stands in, at once. */
export function SortHandle() {
  return (
    <div className={styles.handle}>
      <Icon name="drag_handle_rounded" />
    </div>
  )
}
