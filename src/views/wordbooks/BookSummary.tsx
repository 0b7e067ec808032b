import { useSprintf } from '#/i18n/react'
import { getBookDisplayDescription, getBookDisplayName } from '#/model/books/bookTexts'
import type { UserGlossaryBook } from '#/model/books/UserGlossaryBookRepository'
import CommonStyle from '#/ui/controls/common.module.css'
import { FolderIcon } from '#/views/collections/FolderIcon'
import { BookCover } from './BookCover'
import styles from './BookSummary.module.css'

/** One of the learner's books, or of the catalogue. */
export type SummaryBook = Pick<UserGlossaryBook, 'id' | 'name' | 'description' | 'coverUrl'> &
  Partial<Pick<UserGlossaryBook, 'isDefault' | 'type' | 'glossaryBookId'>>

interface BookSummaryProps {
  book: SummaryBook
  /** Its size, or how far the learner is: "45 words". */
  count: string
}

/** A word book with its cover and what it is about. */
export function BookSummary({ book, count }: BookSummaryProps) {
  const sprintf = useSprintf()
  const texts = { ...book, isDefault: book.isDefault ?? false }
  const description = getBookDisplayDescription(texts, sprintf)
  return (
    <span className={styles.summary}>
      {book.type === 'user' ? (
        <span className={styles.folder}>
          <FolderIcon isDefault={texts.isDefault} size={72} />
        </span>
      ) : (
        <BookCover book={book} />
      )}
      <span className={styles.texts}>
        <bdi className={styles.name}>{getBookDisplayName(texts, sprintf)}</bdi>
        {description && <bdi className={`${CommonStyle.clamped} ${styles.description}`}>{description}</bdi>}
        <bdi className={styles.count}>{count}</bdi>
      </span>
    </span>
  )
}
