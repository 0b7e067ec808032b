import { memo, type ReactNode, type Ref, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import {
  type CustomContainerComponentProps,
  type CustomItemComponentProps,
  Virtualizer,
  type VirtualizerHandle,
} from 'virtua'
import { useAfterDrawing } from '#/base/react'
import { scrollerOf } from './scrollerOf'

export type VirtualListHandle = Pick<VirtualizerHandle, 'scrollToIndex' | 'getItemOffset' | 'getItemSize'>

export interface VirtualListProps<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string | number
  /** Draws a row. Rows may differ in height; put the space between them into their padding. */
  children: (item: Item, index: number) => ReactNode
  /** About how high rows are, in pixels. A list opens faster with it: the first rows needn't wait until it is measured. */
  rowHeight?: number
  /** One that is drawn also while it is out of sight, as is the row that holds the focus. */
  kept?: number
  ref?: Ref<VirtualListHandle>
}

/**
 * A list that draws only the rows in sight, for any number of them. It scrolls with the page or `ScrollView` around it,
 * where other views may stand above and below.
 */
export function VirtualList<Item>({ items, keyOf, children, rowHeight, kept, ref }: VirtualListProps<Item>) {
  const list = useRef<HTMLDivElement>(null)
  const scroller = useRef<HTMLElement>(null)
  const [startMargin, setStartMargin] = useState(0)
  const [focused, setFocused] = useState<readonly number[]>()
  // Known before anything is measured: the rows between the bars of a page.
  const [firstRows] = useState(() => (rowHeight ? [...Array(Math.floor(screen.height / rowHeight)).keys()] : []))
  // What fills the screen comes first, the rows around it after it.
  const isDrawn = useAfterDrawing(true)

  const measure = useCallback(() => {
    if (list.current && scroller.current) setStartMargin(topWithin(scroller.current, list.current))
  }, [])
  useLayoutEffect(() => {
    if (!list.current) return
    const around = scrollerOf(list.current)
    scroller.current = around
    measure()
    // What stands above may grow or go, with this list or without it. The next frame has the page laid out anyway; to measure
    // in this one, the browser would have to do so once more.
    const observer = new ResizeObserver(() => requestAnimationFrame(measure))
    for (let outer: Element | null = list.current; outer && outer !== around; outer = outer.parentElement)
      observer.observe(outer)
    around.addEventListener('scroll', measure, { passive: true })
    return () => {
      observer.disconnect()
      around.removeEventListener('scroll', measure)
    }
  }, [measure])
  // The page draws what stands above together with this list.
  useEffect(() => {
    const frame = requestAnimationFrame(measure)
    return () => cancelAnimationFrame(frame)
  })

  const keptRows = kept === undefined ? focused : [...(focused ?? []), kept]
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notices where the focus is
    <div
      ref={list}
      // The row that holds the focus stays, however far it scrolls away.
      onFocus={({ target }) => setFocused([Number(target.closest<HTMLElement>('[data-index]')?.dataset.index)])}
      onBlur={() => setFocused(undefined)}
    >
      <Virtualizer
        ref={ref as Ref<VirtualizerHandle>}
        as={List}
        item={Item}
        data={items}
        scrollRef={scroller}
        startMargin={startMargin}
        itemSize={rowHeight}
        bufferSize={isDrawn ? undefined : 0}
        keepMounted={isDrawn ? keptRows : firstRows}
      >
        {(item, index) => <Row key={keyOf(item)} item={item} index={index} draw={children as DrawRow} />}
      </Virtualizer>
    </div>
  )
}

/**
 * The library takes rows out of reach until a moment after scrolling, which would swallow the next tap, and give all that is
 * in them another style twice.
 */
const List = ({ style, ...list }: CustomContainerComponentProps & { ref?: Ref<HTMLUListElement> }) => (
  <ul {...list} style={{ ...style, pointerEvents: undefined }} />
)

/**
 * Only the rows in sight exist, so each has to say which one it is. The library would hide it until it is measured, which
 * comes before it is painted: that, too, would only give it another style.
 */
const Item = ({ index, style, ...item }: CustomItemComponentProps) => (
  <li
    {...item}
    style={{ ...style, visibility: undefined }}
    data-index={index}
    aria-posinset={index + 1}
    aria-setsize={-1}
  />
)

type DrawRow = (item: unknown, index: number) => ReactNode

/** Scrolling brings new rows; those that were there needn't draw again. */
const Row = memo(({ item, index, draw }: { item: unknown; index: number; draw: DrawRow }) => draw(item, index))

const topWithin = (scroller: Element, view: Element) =>
  Math.round(view.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop)
