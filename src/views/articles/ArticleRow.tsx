import { memo } from 'react'
import type { Article } from '#/model/articles/Article'
import { ListItemV2 } from './ListItemV2'

type Act = (article: Article) => void

interface ArticleRowProps {
  article: Article
  isEditable?: boolean
  isRebuildable: boolean
  /** The same object for all time (`useLatest`), so that a row draws only for its own sake, and not when more come at the end. */
  actions: {
    readonly current: { readonly open: Act; readonly edit?: Act; readonly rebuild: Act; readonly remove: Act }
  }
}

/** One of the learner's articles, in a list of all of them. */
export const ArticleRow = memo(({ article, isEditable, isRebuildable, actions }: ArticleRowProps) => (
  <ListItemV2
    article={article}
    isShowSourceIcon
    onOpen={() => actions.current.open(article)}
    onEdit={isEditable ? () => actions.current.edit?.(article) : undefined}
    onRebuild={isRebuildable ? () => actions.current.rebuild(article) : undefined}
    onDelete={() => actions.current.remove(article)}
  />
))
