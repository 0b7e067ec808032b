import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayDescription, getBookDisplayName } from '#/model/books/bookTexts'
import type { Collection } from '#/model/collections/CollectionRepository'
import CommonStyle from '#/ui/controls/common.module.css'
import { IconPanel } from '#/ui/panel'
import styles from './CollectionRow.module.css'
import { FolderIcon } from './FolderIcon'

interface CollectionRowProps {
  /** Undefined for the row of all collections together, which has a title and an icon of its own. */
  book?: Collection
  title?: string
  icon?: ReactNode
  /** Of what it holds. */
  count?: number
  isCurrent: boolean
  isEnabled?: boolean
  onTap: () => void
  /** At the end of the row. */
  children?: ReactNode
}

/** One of the learner's collections, in a list to choose from. */
export function CollectionRow({ book, count = 0, isCurrent, isEnabled = true, onTap, ...row }: CollectionRowProps) {
  const sprintf = useSprintf()
  const description = getBookDisplayDescription(book, sprintf)
  return (
    <div className={styles.row} data-current={isCurrent || undefined}>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.book}`}
        aria-current={isCurrent}
        disabled={!isEnabled}
        onClick={onTap}
      >
        <CollectionIcon isCurrent={isCurrent}>{row.icon ?? <FolderIcon isDefault={book?.isDefault} />}</CollectionIcon>
        <span className={styles.texts}>
          <span className={`${CommonStyle.clamped} ${styles.title}`}>
            <bdi>{row.title ?? getBookDisplayName(book, sprintf)}</bdi>
            {count > 0 && ` (${count})`}
          </span>
          {description && <bdi className={`${CommonStyle.clamped} ${styles.description}`}>{description}</bdi>}
        </span>
      </button>
      {row.children}
    </div>
  )
}

/** The place of an icon before the name of a collection. */
export const CollectionIcon = ({ isCurrent, children }: { isCurrent: boolean; children: ReactNode }) => (
  <span className={styles.icon} data-current={isCurrent || undefined}>
    <IconPanel
      size={35}
      radius={10}
      background={isCurrent ? 'var(--background-panel-button)' : 'var(--dialog-icon-panel)'}
    >
      {children}
    </IconPanel>
  </span>
)
