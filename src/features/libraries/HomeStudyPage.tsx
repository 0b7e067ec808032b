import { Activity, useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { StudyProgressProvider } from '#/model/articles/StudyProgressProvider'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { RecommendedAlbums } from '#/model/libraries/RecommendedAlbums'
import { Icon } from '#/ui/icon'
import { ScrollView, TabBar } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { MenuPanel } from '#/ui/panel'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { useArticleCreation } from '#/views/articles/useArticleCreation'
import { useCategoryActions } from '#/views/libraries/useCategoryActions'
import { AlbumContentView } from './AlbumContentView'
import { ArticleContentView } from './ArticleContentView'
import styles from './HomeStudyPage.module.css'
import { PopularRecommendationsView } from './PopularRecommendationsView'
import { StudyProgressView } from './StudyProgressView'

/** Everything to read and hear: how far the learner is, what is recommended, and the learner's own. */
export function HomeStudyPage({ showBackButton }: { showBackButton: boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { create: createGroup } = useCategoryActions()
  const createArticle = useArticleCreation()
  const refresh = useRefresh()
  const hasAlbums = useStore(useService(AlbumProvider), ({ ids }) => ids.length > 0)
  const [tab, setTab] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => void refresh(), [])

  const add = async (...ways: Parameters<typeof createArticle>) => {
    if (await createArticle(...ways)) void navigator.navigateTo('/articles?filter=all')
  }
  const actions = {
    text: () => add(['text', 'story', 'photo', 'document']),
    media: () => add(['media', 'film']),
    group: createGroup,
    library: () => navigator.navigateTo('/editAlbum'),
  }
  const tabs = [sprintf('Article'), ...(hasAlbums ? [sprintf('Learning Library')] : [])]
  const index = hasAlbums ? tab : 0
  return (
    <BasePage
      title={sprintf('Study')}
      leading={showBackButton && <BackIconPanel />}
      decoration="right"
      actions={
        <MenuPanel
          icon={<Icon name="add" size={22} />}
          label={sprintf('Add')}
          items={[
            { key: 'text', title: sprintf('Write & Learn'), icon: 'articleKnowledge' },
            { key: 'media', title: sprintf('Import Media'), icon: <ArticleIcon name="film" /> },
            { key: 'group', title: sprintf('Create Group'), icon: 'groupByList' },
            { key: 'library', title: sprintf('Create Learning Library'), icon: 'articleCount' },
          ]}
          onSelected={({ key }) => void actions[key]()}
        />
      }
    >
      <ScrollView onRefresh={refresh}>
        <div className={styles.page}>
          <StudyProgressView />
          <PopularRecommendationsView />
          <div className={styles.tabs}>
            <TabBar tabs={tabs} index={index} onIndexChange={setTab} layout="start" />
          </div>
          {/* It remembers which of its sections are open. */}
          <Activity mode={index === 0 ? 'visible' : 'hidden'}>
            <ArticleContentView />
          </Activity>
          {index === 1 && <AlbumContentView />}
        </div>
      </ScrollView>
    </BasePage>
  )
}

function useRefresh() {
  const progress = useService(StudyProgressProvider)
  const albums = useService(AlbumProvider)
  const recommended = useService(RecommendedAlbums)
  const categories = useService(ArticleCategoryProvider)
  const articles = useService(StudyArticleProvider)
  return async () => {
    const answers = await Promise.all([
      progress.refreshData(),
      recommended.refreshData(),
      categories.refreshData(),
      albums.refreshData(),
      articles.refreshData(),
    ])
    return answers.every(Boolean)
  }
}
