import { type ReactNode, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useSprintf } from '#/i18n/react'
import { useOwnDrag } from '#/ui/gesture'
import { Icon } from '#/ui/icon'
import { animate } from '#/ui/motion'
import { HeldRow, indexOf } from './HeldRow'
import { HiddenButton } from './HiddenButton'
import styles from './SortableList.module.css'
import { scrollerOf } from './scrollerOf'
import { VirtualList, type VirtualListHandle } from './VirtualList'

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

/** A list that the learner puts in order. */
export function SortableList<Item>(list: SortableListProps<Item>) {
  const { items, keyOf, onMove, dragBy = 'holding', isEnabled = true } = list
  const sprintf = useSprintf()
  const view = useRef<HTMLDivElement>(null)
  const rows = useRef<VirtualListHandle>(null)
  const held = useRef<HeldRow>(null)
  const [heldIndex, setHeldIndex] = useState<number>()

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
      const row = first && target instanceof Element && target.closest('li')
      if (row && rows.current) {
        const places = { count: items.length, ...rows.current }
        held.current = new HeldRow(view.current, row, places, scrollerOf(view.current), start)
        setHeldIndex(held.current.from)
      }
      held.current?.follow(finger)
      if (last) drop(canceled)
    },
  })

  const drop = (isCanceled: boolean) => {
    const row = held.current
    if (!row) return
    held.current = null
    setHeldIndex(undefined)
    const top = () => row.element.getBoundingClientRect().top
    const before = top()
    row.release()
    // When the list has changed meanwhile, its numbers mean other rows.
    const isSameList = row.element.isConnected && indexOf(row.element) === row.from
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
    // biome-ignore lint/a11y/noStaticElementInteractions: hidden buttons do the same
    <div
      {...drag()}
      ref={view}
      className={styles.list}
      data-sortable={isEnabled || undefined}
      onContextMenu={(event) => held.current && event.preventDefault()}
    >
      <VirtualList ref={rows} items={items} keyOf={keyOf} kept={heldIndex}>
        {(item, index) => (
          <>
            {list.children(item, index)}
            {isEnabled && index > 0 && (
              <HiddenButton onClick={() => onMove(index, index - 1)}>{sprintf('Move Up')}</HiddenButton>
            )}
            {isEnabled && index < items.length - 1 && (
              <HiddenButton onClick={() => onMove(index, index + 1)}>{sprintf('Move Down')}</HiddenButton>
            )}
          </>
        )}
      </VirtualList>
    </div>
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
