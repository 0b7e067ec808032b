import { useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { Article } from '#/model/articles/Article'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { Learner } from '#/model/session/Learner'
import { LoadMore, StatusView, VirtualList } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { useTitleEditor } from '#/views/articles/ArticleTitleModifyDialog'
import { ListItemV2 } from '#/views/articles/ListItemV2'
import { openArticle } from '#/views/articles/openArticle'
import { useArticleActions } from '#/views/articles/useArticleActions'
import styles from './HomeLearning.module.css'
import { HomeLearningListEmptyView } from './HomeLearningListEmptyView'
import { useTextsAhead } from './useTextsAhead'

/** The learner's articles. Unlike a `GrowingList`, home doesn't say where they end. */
export function HomeLearningListSection() {
  const navigator = useService(Navigator)
  const articles = useService(StudyArticleProvider)
  const { status, items, isHaveNext, filterType, category } = useStore(articles, (state) => state)
  const userId = useStore(useService(Learner), (state) => state.id)
  const { remove, rebuild, canRebuild } = useArticleActions()
  const editTitle = useTitleEditor()
  useEffect(() => void articles.refreshData(), [articles])
  useTextsAhead(items)

  return (
    <StatusView status={status} onRetry={() => void articles.refreshData()}>
      {items.length === 0 ? (
        <HomeLearningListEmptyView />
      ) : (
        <>
          <VirtualList items={items} keyOf={({ id }) => id}>
            {(article) => (
              <div className={styles.row}>
                <ListItemV2
                  article={article}
                  isShowSourceIcon
                  onOpen={() => void openArticle(navigator, article)}
                  onEdit={Article.isCreator(article, userId) ? () => void editTitle(article) : undefined}
                  onRebuild={canRebuild(article) ? rebuild : undefined}
                  onDelete={remove}
                />
              </div>
            )}
          </VirtualList>
          {isHaveNext && (
            <LoadMore key={`${filterType} ${category?.id}`} hasMore onLoad={() => articles.loadMoreData()} />
          )}
        </>
      )}
    </StatusView>
  )
}
