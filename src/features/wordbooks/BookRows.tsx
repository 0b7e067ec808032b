import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { BookSummary, type SummaryBook } from '#/views/wordbooks/BookSummary'
import styles from './BookRows.module.css'

interface Book extends SummaryBook {
  readonly id: string
  readonly wordCount: number
}

/** Books to choose one from. */
export function BookRows<Item extends Book>({ books, onTap }: { books: readonly Item[]; onTap: (book: Item) => void }) {
  const sprintf = useSprintf()
  return (
    <ul className={styles.list}>
      {books.map((book) => (
        <li key={book.id}>
          <button type="button" className={`${CommonStyle.pressable} ${styles.row}`} onClick={() => onTap(book)}>
            <BookSummary book={book} count={sprintf('%s words', book.wordCount)} />
          </button>
        </li>
      ))}
    </ul>
  )
}
