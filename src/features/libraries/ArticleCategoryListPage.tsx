import { useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { Button, IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { ScrollView } from '#/ui/list'
import { EmptyView, StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { useCategoryActions } from '#/views/libraries/useCategoryActions'
import { ArticleCategoryRows } from './ArticleCategoryRows'

/** The learner's groups of articles. */
export function ArticleCategoryListPage() {
  const sprintf = useSprintf()
  const provider = useService(ArticleCategoryProvider)
  const { status, categories } = useStore(provider, (state) => state)
  const { create } = useCategoryActions()
  useEffect(() => void provider.refreshData(), [provider])
  return (
    <BasePage
      title={sprintf('Group Management')}
      leading={<BackIconPanel />}
      decoration="right"
      actions={
        <IconButton label={sprintf('Add')} onClick={() => void create()}>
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
              <Button begins onClick={() => void create()}>
                {sprintf('Create Group')}
              </Button>
            </EmptyView>
          ) : (
            <ArticleCategoryRows />
          )}
        </StatusView>
      </ScrollView>
    </BasePage>
  )
}
