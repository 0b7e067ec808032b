import type { ReactNode } from 'react'
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { type ArticleFilterType, StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { Button } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { EmptyCard } from '#/ui/list'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { useArticleSelector } from '#/views/libraries/useArticleSelector'
import { useHomeArticleCreation } from './ArticleCreator'

const beginning = {
  title: 'Create Your First Article',
  text: 'Start your learning journey by creating or importing article',
  icon: <Icon name="articleKnowledge" size={28} />,
} as const

const invitations: Readonly<Record<ArticleFilterType, { title: TextKey; text: TextKey; icon: ReactNode }>> = {
  all: beginning,
  create: beginning,
  share: {
    title: 'No Shared Articles',
    text: "You haven't shared any articles yet",
    icon: <ArticleIcon name="share" size={28} />,
  },
  favorite: {
    title: 'No Favorites',
    text: 'Favorite articles you like for easy access anytime',
    icon: <ArticleIcon name="heart" size={28} />,
  },
}

/** Stands in for articles that aren't there, and says how to get some. */
export function HomeLearningListEmptyView() {
  const sprintf = useSprintf()
  const articles = useService(StudyArticleProvider)
  const create = useHomeArticleCreation()
  const { filterType, category } = useStore(articles, (state) => state)

  const selectArticles = useArticleSelector()
  const { title, text, icon } = category
    ? ({
        ...beginning,
        title: 'Add Your First Article',
        text: "This group doesn't have any articles yet. You can add from existing articles.",
      } as const)
    : invitations[filterType]
  return (
    <EmptyCard icon={icon} title={sprintf(title)} text={sprintf(text)}>
      {category ? (
        <Button begins onClick={() => void selectArticles({ kind: 'category', id: category.id }, category.name)}>
          {sprintf('Add Article')}
        </Button>
      ) : (
        (filterType === 'all' || filterType === 'create') && (
          <Button begins onClick={() => void create()}>
            {sprintf('Start Creating')}
          </Button>
        )
      )}
    </EmptyCard>
  )
}
