import { useEffect, useState } from 'react'
import { useIsMounted, useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleStore } from '#/model/articles/ArticleStore'
import { BatchResult } from '#/model/articles/BatchResult'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { type ArticleTarget, findContents, openArticleChoice } from '#/model/libraries/ArticleList'
import { Icon } from '#/ui/icon'
import { BatchBar, EmptyView, GrowingList, ScrollView, StatusView } from '#/ui/list'
import { Spinner } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { SearchView } from '#/views/search/SearchView'
import styles from './ArticleSelectorPage.module.css'
import { SelectableArticle } from './SelectableArticle'
import { useArticleSelection } from './useArticleSelection'

/** So many the server takes at once. */
const mostSelected = 50
/** With fewer to choose from, the next page comes at once. */
const enough = 10

interface ArticleSelectorPageProps extends ArticleTarget {
  name: string
}

/** Adds articles to a library or group. Closes with the `BatchResult` when there was something to add. */
export function ArticleSelectorPage({ kind, id, name }: ArticleSelectorPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const albums = useService(AlbumProvider)
  const categories = useService(ArticleCategoryProvider)
  const { showToast } = useService(Toasts)
  const { choice, status, available, reload } = useAvailable({ kind, id })
  const { isHaveNext, filter } = useStore(choice, (state) => state)
  const { selected, select, toggle } = useArticleSelection()
  const [text, setText] = useState('')
  const [isSubmitting, setSubmitting] = useState(false)
  const isMounted = useIsMounted()

  const isAllSelected =
    available.length > mostSelected
      ? selected.length >= mostSelected
      : available.length > 0 && available.every(({ id }) => selected.includes(id))
  const tellLimit = () => showToast(sprintf('Maximum %s articles can be added at once', mostSelected))

  const mark = (id: string) => {
    if (selected.length >= mostSelected && !selected.includes(id)) tellLimit()
    else toggle(id)
  }
  const markAll = () => {
    if (isAllSelected) return select([])
    if (available.length > mostSelected) tellLimit()
    select(available.slice(0, mostSelected).map(({ id }) => id))
  }
  const submit = async () => {
    setSubmitting(true)
    const result = await (kind === 'album'
      ? albums.addArticlesToAlbum(id, selected)
      : categories.addToFavorites(id, selected)
    ).finally(() => isMounted.current && setSubmitting(false))
    if (!isMounted.current) return
    if (!result) return showToast(sprintf('Operation failed'))
    showToast(BatchResult.getToastMessage(result, sprintf))
    navigator.pop(result)
  }
  const search = async (keyword: string) => void (await choice.setFilter({ keyword }))

  return (
    <BasePage
      title={sprintf('Add to %s', name)}
      leading={<BackIconPanel />}
      bottomBar={
        available.length > 0 && (
          <BatchBar
            isAllSelected={isAllSelected}
            onToggleAll={markAll}
            isEnabled={selected.length > 0 && !isSubmitting}
            onAction={() => void submit()}
            action={
              <>
                {isSubmitting ? <Spinner size={20} /> : <Icon name="add" size={20} />}
                {selected.length > 0 ? sprintf('Add (%s)', selected.length) : sprintf('Add')}
              </>
            }
          />
        )
      }
    >
      <div className={styles.page}>
        {(available.length > 0 || filter.keyword) && (
          <SearchView value={text} onChange={setText} onSearch={search} className={styles.search} />
        )}
        <ScrollView onRefresh={reload}>
          <StatusView status={status} onRetry={() => void reload()}>
            {available.length === 0 && !isHaveNext ? (
              <EmptyView isSearch={Boolean(filter.keyword)} />
            ) : (
              <div className={styles.list}>
                <GrowingList
                  items={available}
                  keyOf={({ id }) => id}
                  choice={filter.keyword}
                  hasMore={isHaveNext}
                  onLoad={() => choice.loadMore()}
                >
                  {(article) => (
                    <div className={styles.row}>
                      <SelectableArticle
                        article={article}
                        isSelected={selected.includes(article.id)}
                        onToggle={() => mark(article.id)}
                        isShowSourceIcon
                      />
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

/** The articles that aren't in the target yet. */
function useAvailable(target: ArticleTarget) {
  const services = useServices()
  const [choice] = useState(() => openArticleChoice(services, target))
  const { status, ids, isHaveNext } = useStore(choice, (state) => state)
  const articles = useStore(useService(ArticleStore), (state) => state.articles)
  const [contents, setContents] = useState<ReadonlySet<string>>()
  const [isLost, setLost] = useState(false)

  const reload = async () => {
    setLost(false)
    const [found, isDone] = await Promise.all([findContents(services, target), choice.refresh()])
    if (found) setContents(found)
    setLost(!found)
    return Boolean(found) && isDone
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => void reload(), [])

  const available = contents ? ids.filter((id) => !contents.has(id)).flatMap((id) => articles.get(id) ?? []) : []
  const isShort = contents !== undefined && status === 'ready' && isHaveNext && available.length < enough
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that brings too few asks for the next
  useEffect(() => void (isShort && choice.loadMore()), [isShort, choice, ids])
  const whole = contents ? status : isLost ? ('failed' as const) : ('loading' as const)
  return { choice, status: whole, available, reload }
}
