import type { ReactNode } from 'react'
import { Article } from '#/model/articles/Article'
import CommonStyle from '#/ui/controls/common.module.css'
import { ListItemV2 } from '#/views/articles/ListItemV2'
import styles from './SelectableArticle.module.css'

interface SelectableArticleProps {
  article: Article
  isSelected: boolean
  onToggle: () => void
  /** Without it, the whole row selects. */
  onOpen?: () => void
  isShowSourceIcon?: boolean
  /** At the end of the row. */
  children?: ReactNode
}

/** An article with a circle before it, to be marked. */
export function SelectableArticle({ article, isSelected, onToggle, onOpen, ...row }: SelectableArticleProps) {
  return (
    <div className={styles.row}>
      <input
        type="checkbox"
        checked={isSelected}
        aria-label={Article.getFullTitle(article)}
        className={`${CommonStyle.touchTarget} ${styles.circle}`}
        onChange={onToggle}
      />
      <ListItemV2 article={article} isShowSourceIcon={row.isShowSourceIcon} onOpen={onOpen ?? onToggle} />
      {row.children}
    </div>
  )
}
