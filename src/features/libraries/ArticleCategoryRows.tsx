import { useService, useStore } from '#/base/react'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { SortableList } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { useCategoryActions } from '#/views/libraries/useCategoryActions'
import styles from './AlbumRows.module.css'
import { ArticleCategoryListItem } from './ArticleCategoryListItem'

/** The learner's groups, to open, change and put in order. */
export function ArticleCategoryRows() {
  const navigator = useService(Navigator)
  const provider = useService(ArticleCategoryProvider)
  const categories = useStore(provider, (state) => state.categories)
  const { rename, remove } = useCategoryActions()
  return (
    <div className={styles.list}>
      <SortableList
        items={categories}
        keyOf={({ id }) => id}
        onMove={(from, to) => void provider.reorderCategories(from, to)}
      >
        {(category) => (
          <ArticleCategoryListItem
            name={category.name}
            articleCount={category.articleCount}
            onTap={() => void navigator.navigateTo(`/articleCategory?id=${encodeURIComponent(category.id)}`)}
            onEdit={() => rename(category)}
            onDelete={() => void remove(category)}
          />
        )}
      </SortableList>
    </div>
  )
}
