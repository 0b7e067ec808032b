import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { type ArticleSortType, StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { IconButton } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import { PinnedHeader } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { articleFilters, articleSorts } from '#/views/articles/articleFilters'
import { ArticleFilterContent } from './ArticleFilterContent'
import styles from './HomeLearning.module.css'

const down = 'M6.5 9.5 12 15l5.5-5.5'
const groups = 'M3.5 6.5h6l2 2.5h9v10h-17zM3.5 9h17'
const renewed = 'M20 12a8 8 0 1 1-2.5-5.8M20 3.5v4h-4M12 8v4.5l3 1.5'

/** What the list below is limited to, and the ways to other choices and orders. */
export function HomeLearningListHeader() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const navigator = useService(Navigator)
  const articles = useService(StudyArticleProvider)
  const { filterType, sortType, category } = useStore(articles, (state) => state)

  const chooseFilter = () =>
    sheets.showCustomModalBottomSheet(({ close }) => <ArticleFilterContent onClose={() => close()} />, {
      title: sprintf('Quick Filter'),
    })
  const chooseSort = async () => {
    const chosen = await sheets.showOptionsPicker({
      title: sprintf('Sort By'),
      selected: sortType,
      options: Object.entries(articleSorts).map(([value, title]) => ({
        value: value as ArticleSortType,
        title: sprintf(title),
        icon: <LineIcon path={value.startsWith('create') ? signs.clock : renewed} size={20} />,
      })),
    })
    if (chosen) articles.setSortType(chosen)
  }
  return (
    <PinnedHeader height={50}>
      <h2 className={styles.filter}>
        <button type="button" aria-haspopup="dialog" onClick={() => void chooseFilter()}>
          <bdi>{category?.name || sprintf(articleFilters[filterType].name)}</bdi>
          <LineIcon path={down} size={18} strokeWidth={2.2} />
        </button>
      </h2>
      {category && (
        <IconButton label={sprintf('Groups')} onClick={() => void navigator.navigateTo('/articleCategories')}>
          <LineIcon path={groups} size={22} />
        </IconButton>
      )}
      <IconButton label={sprintf('Sort By')} onClick={() => void chooseSort()}>
        <LineIcon path={signs.sort} size={22} />
      </IconButton>
    </PinnedHeader>
  )
}
