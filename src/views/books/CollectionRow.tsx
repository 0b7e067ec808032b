/*
 * Draws a collection as a row with icon, name, count and description, marks the current one and
 * leaves the choosing to the caller through `onTap`. The icon is exported on its own as well, for
 * use without the row.
 */
import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayDescription, getBookDisplayName } from '#/model/books/bookTexts'
import type { Collection } from '#/model/books/CollectionRepository'
import { IconPanel } from '#/ui/panel'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './CollectionRow.module.css'
import { FolderIcon } from './FolderIcon'

interface CollectionRowProps {
  book: Collection
  /** Of what it holds. */
  count?: number
  isCurrent: boolean
  isEnabled?: boolean
  onTap: () => void
  /** At the end of the row. */
  children?: ReactNode
}

/** One of the learner's collections, in a list to choose from. */
export function CollectionRow({ book, count = 0, isCurrent, isEnabled = true, onTap, children }: CollectionRowProps) {
  const sprintf = useSprintf()
  const description = getBookDisplayDescription(book, sprintf)
  // `children` stand beside the button, not in it: controls may not be nested in a button, and a
  // tap on them mustn't choose the collection. `bdi` keeps a name written from right to left from
  // moving the count. A count of 0 shows no brackets.
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.book}`}
        aria-current={isCurrent}
        disabled={!isEnabled}
        onClick={onTap}
      >
        <CollectionIcon isDefault={book.isDefault} isCurrent={isCurrent} />
        <span className={styles.texts}>
          <span className={styles.title}>
            <bdi>{getBookDisplayName(book, sprintf)}</bdi>
            {count > 0 && ` (${count})`}
          </span>
          {description && <bdi className={styles.description}>{description}</bdi>}
        </span>
      </button>
      {children}
    </div>
  )
}

/**
 * `|| undefined` leaves the attribute out when the collection isn't current; false would be
 * written as `data-current="false"`, which a plain `[data-current]` selector matches too.
 */
export const CollectionIcon = ({ isDefault, isCurrent }: { isDefault: boolean; isCurrent: boolean }) => (
  <span className={styles.icon} data-current={isCurrent || undefined}>
    <IconPanel
      size={35}
      radius={10}
      background={isCurrent ? 'var(--background-panel-button)' : 'var(--dialog-icon-panel)'}
    >
      <FolderIcon isDefault={isDefault} />
    </IconPanel>
  </span>
)
