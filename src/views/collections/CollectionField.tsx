import { useEffect, useState } from 'react'
import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import type { Collection } from '#/model/collections/CollectionRepository'
import type { Collections } from '#/model/collections/Collections'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import styles from './CollectionField.module.css'
import { useCollectionChoice } from './CollectionPicker'
import { CollectionIcon } from './CollectionRow'
import { FolderIcon } from './FolderIcon'

interface CollectionFieldProps {
  book: Collection | undefined
  /** While there is none. */
  hint: string
  /** Lets the learner choose another one: see `useTarget`. */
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

interface TargetOptions {
  /** Of the sheet in which the learner chooses. */
  title: string
  initialId?: string
  /** Leads to a new collection. */
  create?: Parameters<typeof useCollectionChoice>[1]
}

/** Where a form puts what it adds: into the collection in use, until the learner chooses another one. */
export function useTarget<Book extends Collection>(
  collections: Collections<Book>,
  { title, initialId, create }: TargetOptions,
): readonly [target: Book | undefined, choose: () => Promise<void>] {
  const { books, current } = useStore(collections, (state) => state)
  const choose = useCollectionChoice(collections, create)
  const [chosenId, setChosenId] = useState(initialId)
  useEffect(() => void collections.getCurrent().then(() => collections.load()), [collections])
  const target = books.find(({ id }) => id === chosenId) ?? current ?? books[0]
  const chooseAnother = async () => {
    const id = await choose(title, { currentId: target?.id })
    if (id) setChosenId(id)
  }
  return [target, chooseAnother]
}
