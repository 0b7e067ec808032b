import { useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { Icon } from '#/ui/icon'
import { EmptyView, ScrollView, SortableList, StatusView } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Button, IconButton } from '#/ui/style'
import { ArticleCategoryListItem } from './ArticleCategoryListItem'
import styles from './MyAlbumsView.module.css'
import { useCategoryActions } from './useCategoryActions'

/** The learner's groups of articles. */
export function ArticleCategoryListPage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const provider = useService(ArticleCategoryProvider)
  const { status, categories } = useStore(provider, (state) => state)
  const { create, rename, remove } = useCategoryActions()
  useEffect(() => void provider.refreshData(), [provider])
  return (
    <BasePage
      title={sprintf('Group Management')}
      leading={<BackIconPanel />}
      actions={
        <IconButton label={sprintf('Add')} onClick={create}>
          <Icon name="add" size={22} />
        </IconButton>
      }
    >
      <ScrollView onRefresh={() => provider.refreshData()}>
        <StatusView status={status} onRetry={() => void provider.refreshData()}>
          {categories.length === 0 ? (
            <EmptyView
              text={sprintf('No groups yet')}
              hint={sprintf('Create groups to organize your learning content')}
            >
              <Button begins onClick={create}>
                {sprintf('Create Group')}
              </Button>
            </EmptyView>
          ) : (
            <div className={styles.list}>
              <SortableList
                items={categories}
                keyOf={({ id }) => id}
                onMove={(from, to) => void provider.reorderCategories(from, to)}
              >
                {(category) => (
                  <ArticleCategoryListItem
                    category={category}
                    onTap={() => void navigator.navigateTo(`/articleCategory?id=${encodeURIComponent(category.id)}`)}
                    onEdit={() => rename(category)}
                    onDelete={() => void remove(category)}
                  />
                )}
              </SortableList>
            </div>
          )}
        </StatusView>
      </ScrollView>
    </BasePage>
  )
}
