import { useDeferredValue } from 'react'
import { LoadMore, type LoadMoreProps } from './LoadMore'
import { VirtualList, type VirtualListProps } from './VirtualList'

interface GrowingListProps<Item> extends VirtualListProps<Item>, Partial<Pick<LoadMoreProps, 'hasMore' | 'onLoad'>> {
  /** What the list is limited to, and its order: another choice begins anew. */
  choice?: string
}

/** A shorter list shows its end by itself. */
const longList = 5

/** A `VirtualList` that comes in parts, and says where it ends. */
export function GrowingList<Item>({
  hasMore = false,
  onLoad = async () => true,
  choice,
  ...list
}: GrowingListProps<Item>) {
  // The learner scrolls while the next part arrives: it is drawn bit by bit, between the frames.
  const items = useDeferredValue(list.items)
  return (
    <>
      <VirtualList {...list} items={items} />
      {(items.length > longList || hasMore) && (
        <LoadMore key={choice} hasMore={hasMore} onLoad={onLoad} isAtEnd={items === list.items} />
      )}
    </>
  )
}
