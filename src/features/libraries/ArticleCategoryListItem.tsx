import { useSprintf } from '#/i18n/react'
import type { ArticleCategory } from '#/model/articles/ArticleCategory'
import { Icon, LineIcon } from '#/ui/icon'
import { SwipeRow } from '#/ui/list'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './ArticleCategoryListItem.module.css'

const playlistSign = 'M4 6h13M4 11h13M4 16h7M15 14v6l5-3z'

interface ArticleCategoryListItemProps {
  category: ArticleCategory
  onTap: () => void
  onEdit: () => void
  onDelete: () => void
}

/** A group in a list. */
export function ArticleCategoryListItem({ category, onTap, onEdit, onDelete }: ArticleCategoryListItemProps) {
  const sprintf = useSprintf()
  const actions = [
    { label: sprintf('Edit'), icon: <Icon name="edit" size={20} />, color: 'var(--brand)', onTap: onEdit },
    {
      label: sprintf('Delete'),
      icon: <Icon name="list_item_delete" size={20} />,
      color: 'var(--error)',
      onTap: onDelete,
    },
  ]
  return (
    <SwipeRow actions={actions} paneShare={0.5}>
      <button type="button" className={`${CommonStyle.pressable} ${styles.row}`} onClick={onTap}>
        <span className={styles.sign}>
          <LineIcon path={playlistSign} size={30} />
        </span>
        <span className={styles.texts}>
          <bdi className={styles.name}>{category.name}</bdi>
          {sprintf('%s articles', category.articleCount)}
        </span>
      </button>
    </SwipeRow>
  )
}
