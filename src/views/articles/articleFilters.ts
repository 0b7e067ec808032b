import type { TextKey } from '#/i18n/AppLocalizations'
import type { ArticleFilterType, ArticleSortType } from '#/model/articles/StudyArticleProvider'
import type { ArticleIcon } from '#/views/articles/articleIcons'

type IconName = Parameters<typeof ArticleIcon>[0]['name']

/** What the list can be limited to. */
export const articleFilters: Readonly<Record<ArticleFilterType, { readonly name: TextKey; readonly icon: IconName }>> =
  {
    all: { name: 'All Articles', icon: 'list' },
    create: { name: 'Created', icon: 'person' },
    share: { name: 'Shared', icon: 'share' },
    favorite: { name: 'Favorites', icon: 'heart' },
  }

/** The orders of the list. */
export const articleSorts: Readonly<Record<ArticleSortType, TextKey>> = {
  createTimeDesc: 'Creation Time: Newest First',
  createTimeAsc: 'Creation Time: Oldest First',
  updateTimeDesc: 'Learning Time: Newest First',
  updateTimeAsc: 'Learning Time: Oldest First',
}
