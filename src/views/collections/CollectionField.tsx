import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import type { Collection } from '#/model/collections/CollectionRepository'
import { Icon } from '#/ui/icon'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './CollectionField.module.css'
import { CollectionIcon } from './CollectionRow'
import { FolderIcon } from './FolderIcon'

interface CollectionFieldProps {
  book: Collection | undefined
  /** While there is none. */
  hint: string
  /** Lets the learner choose another one: see `useCollectionChoice`. */
  onTap: () => void
}

/** The collection into which a form puts what it adds. */
export function CollectionField({ book, hint, onTap }: CollectionFieldProps) {
  const sprintf = useSprintf()
  return (
    <button type="button" className={`${CommonStyle.pressable} ${styles.book}`} onClick={onTap}>
      <CollectionIcon isCurrent>
        <FolderIcon isDefault={book?.isDefault} />
      </CollectionIcon>
      <bdi className={styles.name}>{book ? getBookDisplayName(book, sprintf) : hint}</bdi>
      <Icon name="arrow_right" size={14} className={styles.arrow} />
    </button>
  )
}
