import { useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { type ArticleFilterType, StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { Button } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { OptionsList } from '#/ui/sheet'
import { articleFilters } from '#/views/articles/articleFilters'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { useCategoryActions } from '#/views/libraries/useCategoryActions'
import styles from './HomeLearning.module.css'

const folder = 'M3.5 6h6l2 2.5h9v10.5h-17z'

/** The kinds of articles and the learner's groups, of which the list shows one. */
export function ArticleFilterContent({ onClose }: { onClose: () => void }) {
  const sprintf = useSprintf()
  const articles = useService(StudyArticleProvider)
  const provider = useService(ArticleCategoryProvider)
  const { filterType, category } = useStore(articles, (state) => state)
  const categories = useStore(provider, (state) => state.categories)
  const { create } = useCategoryActions()
  useEffect(() => void provider.refreshData(), [provider])

  const choose = async (value: string) => {
    onClose()
    const group = provider.get(value)
    await articles.limitTo(group ? { category: group } : { filterType: value as ArticleFilterType })
  }
  const options = [
    ...Object.entries(articleFilters).map(([value, { name, icon }]) => ({
      value,
      title: sprintf(name),
      icon: <ArticleIcon name={icon} />,
    })),
    ...categories.map(({ id, name, articleCount }) => ({
      value: id,
      title: articleCount > 0 ? `${name} (${articleCount})` : name,
      icon: <LineIcon path={folder} size={20} />,
    })),
  ]
  const createList = async () => {
    const id = await create()
    if (id === undefined) onClose()
    else await choose(id)
  }
  return (
    <div className={styles.choices}>
      <OptionsList options={options} selected={category?.id ?? filterType} onSelect={(value) => void choose(value)} />
      <Button onClick={() => void createList()}>{sprintf('Create List')}</Button>
    </div>
  )
}
