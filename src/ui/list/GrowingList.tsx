import { useAfterDrawing } from '#/base/react'
import { LoadMore, type LoadMoreProps } from './LoadMore'
import { VirtualList, type VirtualListProps } from './VirtualList'

interface GrowingListProps<Item> extends VirtualListProps<Item>, Partial<Pick<LoadMoreProps, 'hasMore' | 'onLoad'>> {
  /** What the list is limited to, and its order: another choice begins anew. */
  choice?: string
}

/** A shorter list shows its end by itself. */
const longList = 5

/**
 * The items as far as they are drawn. A further part arrives while the learner scrolls: reading it and drawing its rows are
 * too much for one frame.
 */
export function useGrowingItems<Item>(items: readonly Item[]): readonly Item[] {
  const drawn = useAfterDrawing(items)
  return drawn?.length && drawn.length < items.length ? drawn : items
}

/** A `VirtualList` that comes in parts, and says where it ends. */
export function GrowingList<Item>({
  hasMore = false,
  onLoad = async () => true,
  choice,
  ...list
}: GrowingListProps<Item>) {
  const items = useGrowingItems(list.items)
  return (
    <>
      <VirtualList {...list} items={items} />
      {(items.length > longList || hasMore) && (
        <LoadMore key={choice} hasMore={hasMore} onLoad={onLoad} isAtEnd={items === list.items} />
      )}
    </>
  )
}
