import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon } from '#/ui/icon'
import { SwipeRow, useSwipeActions } from '#/ui/list'
import styles from './ArticleCategoryListItem.module.css'
import { RowTexts } from './RowTexts'

const listSign = 'M4 6h16M4 12h16M4 18h16'
const playlistSign = 'M4 6h13M4 11h13M4 16h7M15 14v6l5-3z'

interface ArticleCategoryListItemProps {
  name: string
  articleCount: number
  /** The one that every learner has. */
  isDefault?: boolean
  onTap: () => void
  /** What a swipe uncovers. */
  onEdit?: () => void
  onDelete?: () => void
}

/** A group in a list. */
export function ArticleCategoryListItem({
  name,
  articleCount,
  isDefault,
  onTap,
  onEdit,
  onDelete,
}: ArticleCategoryListItemProps) {
  const sprintf = useSprintf()
  return (
    <SwipeRow actions={useSwipeActions({ edit: onEdit, delete: onDelete })} paneShare={0.5}>
      <button type="button" className={`${CommonStyle.pressable} ${styles.row}`} onClick={onTap}>
        <span className={styles.sign} data-default={isDefault || undefined}>
          <LineIcon path={isDefault ? listSign : playlistSign} size={30} />
        </span>
        <RowTexts name={name}>{sprintf('%s articles', articleCount)}</RowTexts>
      </button>
    </SwipeRow>
  )
}
