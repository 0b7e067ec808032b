import { useEffect, useRef } from 'react'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import { type ArticleFilterType, StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { GrowingList, ScrollView, type ScrollViewHandle } from '#/ui/list'
import { EmptyView, Placeholders, StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import { ArticleRow } from '#/views/articles/ArticleRow'
import { articleFilters } from '#/views/articles/articleFilters'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { openArticle } from '#/views/articles/openArticle'
import { useArticleActions } from '#/views/articles/useArticleActions'
import { useArticleCreation } from '#/views/articles/useArticleCreation'
import { ListSearch } from '#/views/search/ListSearch'
import styles from './AllArticlesPage.module.css'

/**
 * The learner's articles: to find, open, add and delete them.
 *
 * @param isWhole begins with all kinds of them, and not with those that were chosen last.
 */
export function AllArticlesPage({ isWhole }: { isWhole: boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const articles = useService(StudyArticleProvider)
  const { items, status, isHaveNext, totalCount, filterType, keyword } = useStore(articles, (state) => state)
  const list = useRef<ScrollViewHandle>(null)
  const createArticle = useArticleCreation()
  const { remove, rebuild, canRebuild } = useArticleActions()
  const actions = useLatest({ open: (article: Article) => void openArticle(navigator, article), rebuild, remove })

  useEffect(() => {
    // A group that home is limited to would be nowhere to be seen here.
    void articles.limitTo(isWhole ? {} : { filterType: articles.state.filterType })
    // The list is shown elsewhere, too, where nobody has searched.
    return () => void (articles.state.keyword && articles.refreshData())
  }, [articles, isWhole])

  const search = async (wanted: string) => {
    if (wanted !== articles.state.keyword) await articles.refreshData({ keyword: wanted })
  }
  const create = async () => {
    if (!(await createArticle())) return
    if (filterType === 'share' || filterType === 'favorite') await articles.setFilterType('create') // to see it
    list.current?.element.scrollTo({ top: 0 })
  }
  return (
    <BasePage
      title={sprintf('All articles')}
      leading={<BackIconPanel />}
      decoration="right"
      actions={
        <>
          <FilterButton onChange={() => void list.current?.element.scrollTo({ top: 0 })} />
          <IconButton label={sprintf('New article')} onClick={() => void create()}>
            <Icon name="add" size={22} />
          </IconButton>
        </>
      }
    >
      <div className={CommonStyle.column}>
        <ListSearch count={totalCount} onSearch={search} className={styles.search} />
        <ScrollView ref={list} onRefresh={() => articles.refreshData({ keyword })}>
          <StatusView
            status={status}
            onRetry={() => void articles.refreshData({ keyword })}
            placeholders={<Placeholders count={6} className={styles.coming} />}
          >
            {items.length === 0 ? (
              <EmptyView isSearch={Boolean(keyword)} />
            ) : (
              <div className={styles.articles}>
                <GrowingList
                  items={items}
                  keyOf={({ id }) => id}
                  choice={filterType}
                  hasMore={isHaveNext}
                  onLoad={() => articles.loadMoreData()}
                >
                  {(article) => (
                    <div className={styles.row}>
                      <ArticleRow article={article} isRebuildable={canRebuild(article)} actions={actions} />
                    </div>
                  )}
                </GrowingList>
              </div>
            )}
          </StatusView>
        </ScrollView>
      </div>
    </BasePage>
  )
}

function FilterButton({ onChange }: { onChange: () => void }) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const articles = useService(StudyArticleProvider)
  const selected = useStore(articles, (state) => state.filterType)
  const choose = async () => {
    const filterType = await sheets.showListOptionsBottomSheet({
      label: sprintf('Filter'),
      selected,
      options: Object.entries(articleFilters).map(([value, { name, icon }]) => ({
        value: value as ArticleFilterType,
        label: sprintf(name),
        icon: <ArticleIcon name={icon} size={16} />,
      })),
    })
    if (!filterType) return
    onChange()
    if (filterType === selected) await articles.refreshData({ keyword: articles.state.keyword })
    else await articles.setFilterType(filterType)
  }
  return (
    <IconButton
      label={sprintf('Filter')}
      className={styles.filter}
      data-active={selected !== 'all' || undefined}
      onClick={() => void choose()}
    >
      <ArticleIcon name="filter" size={22} />
    </IconButton>
  )
}
