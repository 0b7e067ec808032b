import type { ReactNode } from 'react'
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { BatchResult } from '#/model/articles/BatchResult'
import { type ArticleFilterType, StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { Button } from '#/ui/style'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { useHomeArticleCreation } from './ArticleCreator'
import styles from './HomeLearning.module.css'

const beginning = {
  title: 'Create Your First Article',
  text: 'Start your learning journey by creating or importing article',
  icon: <Icon name="articleKnowledge" size={30} />,
} as const

const invitations: Readonly<Record<ArticleFilterType, { title: TextKey; text: TextKey; icon: ReactNode }>> = {
  all: beginning,
  create: beginning,
  share: {
    title: 'No Shared Articles',
    text: "You haven't shared any articles yet",
    icon: <ArticleIcon name="share" size={30} />,
  },
  favorite: {
    title: 'No Favorites',
    text: 'Favorite articles you like for easy access anytime',
    icon: <ArticleIcon name="heart" size={30} />,
  },
}

/** Stands in for articles that aren't there, and says how to get some. */
export function HomeLearningListEmptyView({ stands }: { stands: (address: string) => boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const articles = useService(StudyArticleProvider)
  const create = useHomeArticleCreation()
  const { filterType, category } = useStore(articles, (state) => state)

  const addToGroup = async ({ id, name }: { id: string; name: string }) => {
    const query = new URLSearchParams({ kind: 'category', id, name })
    const result = (await navigator.navigateTo(`/selectArticles?${query}`)) as BatchResult | undefined
    if (result && result.success > 0) await articles.refreshData()
  }
  const { title, text, icon } = category
    ? ({
        ...beginning,
        title: 'Add Your First Article',
        text: "This group doesn't have any articles yet. You can add from existing articles.",
      } as const)
    : invitations[filterType]
  return (
    <div className={styles.empty}>
      <span className={styles.sign}>{icon}</span>
      <h3>{sprintf(title)}</h3>
      <p>{sprintf(text)}</p>
      {category
        ? stands('/selectArticles') && (
            <Button begins onClick={() => void addToGroup(category)}>
              {sprintf('Add Article')}
            </Button>
          )
        : (filterType === 'all' || filterType === 'create') && (
            <Button begins onClick={() => void create()}>
              {sprintf('Start Creating')}
            </Button>
          )}
    </div>
  )
}
