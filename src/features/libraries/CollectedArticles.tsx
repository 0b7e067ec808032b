import { type ReactNode, useEffect, useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { Article } from '#/model/articles/Article'
import type { ArticleList } from '#/model/libraries/ArticleList'
import { Learner } from '#/model/session/Learner'
import {
  EmptyView,
  LoadMore,
  SortableList,
  SortHandle,
  StatusView,
  VirtualList,
  type VirtualListHandle,
} from '#/ui/list'
import { ListItemV2 } from '#/views/articles/ListItemV2'
import { useArticle } from '#/views/articles/useArticle'
import { useArticleActions } from '#/views/articles/useArticleActions'
import styles from './CollectedArticles.module.css'
import { SelectableArticle } from './SelectableArticle'
import type { BatchEditing } from './useBatchEditing'

/** A shorter list shows its end by itself. */
const longList = 5

interface CollectedArticlesProps {
  list: ArticleList
  editing: BatchEditing
  onOpen: (article: Article) => void
  /** Only for who may change the list. */
  onRemove?: (article: Article) => void
  /** The one to show first, in another colour. */
  highlightedId?: string
  /** Instead of no rows. */
  empty: ReactNode
}

/** The articles of a library or group, in their order. */
export function CollectedArticles({ list, editing, empty, highlightedId, ...row }: CollectedArticlesProps) {
  const { status, ids, isHaveNext, filter } = useStore(list, (state) => state)
  const rows = useRef<VirtualListHandle>(null)
  useScrollToArticle(list, rows, highlightedId)

  return (
    <StatusView status={status} onRetry={() => void list.refresh()}>
      {ids.length === 0 ? (
        filter.keyword ? (
          <EmptyView isSearch />
        ) : (
          empty
        )
      ) : editing.isEditing ? (
        <div className={styles.list}>
          <SortableList
            items={ids}
            keyOf={(id) => id}
            dragBy="handle"
            isEnabled={!filter.keyword}
            onMove={editing.move}
          >
            {(id) => <EditedRow id={id} editing={editing} isSortable={!filter.keyword} onOpen={row.onOpen} />}
          </SortableList>
        </div>
      ) : (
        <div className={styles.list}>
          <VirtualList ref={rows} items={ids} keyOf={(id) => id}>
            {(id) => <Row id={id} isHighlighted={id === highlightedId} {...row} />}
          </VirtualList>
          {(ids.length > longList || isHaveNext) && (
            <LoadMore key={filter.keyword + filter.sortType} hasMore={isHaveNext} onLoad={() => list.loadMore()} />
          )}
        </div>
      )}
    </StatusView>
  )
}

interface RowProps extends Pick<CollectedArticlesProps, 'onOpen' | 'onRemove'> {
  id: string
  isHighlighted: boolean
}

function Row({ id, isHighlighted, onOpen, onRemove }: RowProps) {
  const article = useArticle(id)
  const userId = useStore(useService(Learner), (state) => state.id)
  const { rebuild } = useArticleActions()
  if (!article) return null
  const isRebuildable = onRemove && article.status === 'FAILED' && Article.isCreator(article, userId)
  return (
    <div className={styles.row} data-highlighted={isHighlighted || undefined}>
      <ListItemV2
        article={article}
        onOpen={onOpen}
        onRebuild={isRebuildable ? rebuild : undefined}
        onRemove={onRemove}
      />
    </div>
  )
}

interface EditedRowProps extends Pick<CollectedArticlesProps, 'onOpen'> {
  id: string
  editing: BatchEditing
  isSortable: boolean
}

function EditedRow({ id, editing, isSortable, onOpen }: EditedRowProps) {
  const article = useArticle(id)
  if (!article) return null
  return (
    <div className={`${styles.row} ${styles.sorted}`}>
      <SelectableArticle
        article={article}
        isSelected={editing.selected.includes(id)}
        onToggle={() => editing.toggle(id)}
        onOpen={() => onOpen(article)}
      >
        {isSortable && <SortHandle />}
      </SelectableArticle>
    </div>
  )
}

/** Once: what the learner does afterwards holds. */
function useScrollToArticle(
  list: ArticleList,
  rows: { readonly current: VirtualListHandle | null },
  wantedId: string | undefined,
) {
  const isDone = useRef(wantedId === undefined)
  const { status, ids } = useStore(list, (state) => state)
  useEffect(() => {
    if (isDone.current || status !== 'ready' || wantedId === undefined) return
    const index = ids.indexOf(wantedId)
    if (index < 0 && list.state.isHaveNext) return void list.loadAll()
    isDone.current = true
    if (index >= 0) rows.current?.scrollToIndex(index, { align: 'center' })
  }, [list, rows, wantedId, status, ids])
}
