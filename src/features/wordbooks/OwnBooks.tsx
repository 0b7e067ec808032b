import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { BookList, type OwnBook } from '#/model/books/BookList'
import { getBookDisplayName } from '#/model/books/bookTexts'
import type { GlossaryBook } from '#/model/books/GlossaryBookRepository'
import { EmptyView, FailedView, StatusView } from '#/ui/loading'
import { BookRows } from './BookRows'

interface OwnBooksProps {
  onTap: (book: OwnBook) => void
  /** For a book of the catalogue. */
  onTapFound: (book: GlossaryBook) => void
}

/**
 * The learner's collections and the books of the catalogue that they have learned before. Where a search finds none of
 * them, it shows what the whole catalogue has.
 */
export function OwnBooks({ onTap, onTapFound }: OwnBooksProps) {
  const sprintf = useSprintf()
  const list = useService(BookList)
  const status = useStore(list, (state) => state.status)
  const keyword = useStore(list, (state) => state.keyword)
  const found = useStore(list, (state) => state.books)
  const ownBooks = useStore(list, (state) => state.ownBooks)
  const books = ownBooks?.filter((book) =>
    getBookDisplayName(book, sprintf).toLowerCase().includes(keyword.toLowerCase()),
  )
  if (keyword !== '' && books?.length === 0 && found.length > 0) return <BookRows books={found} onTap={onTapFound} />
  return (
    <StatusView status={books ? 'ready' : 'loading'} onRetry={() => void list.refresh()}>
      {books && books.length > 0 && <BookRows books={books} onTap={onTap} />}
      {status === 'failed' ? (
        <FailedView onRetry={() => void list.refresh()} />
      ) : (
        books?.length === 0 && (
          <EmptyView
            isSearch={keyword !== ''}
            hint={keyword === '' ? sprintf('Collect words that you look up, or choose a word book.') : undefined}
          />
        )
      )}
    </StatusView>
  )
}
