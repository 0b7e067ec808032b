import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { BookList, type OwnBook } from '#/model/books/BookList'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { EmptyView, FailedView, StatusView } from '#/ui/list'
import { BookRows } from './BookRows'

interface OwnBooksProps {
  /** Leaves those with this text in their name. */
  keyword: string
  onTap: (book: OwnBook) => void
}

/** The learner's collections and the books of the catalogue that they have learned before. */
export function OwnBooks({ keyword, onTap }: OwnBooksProps) {
  const sprintf = useSprintf()
  const list = useService(BookList)
  const status = useStore(list, (state) => state.status)
  const ownBooks = useStore(list, (state) => state.ownBooks)
  const books = ownBooks?.filter((book) =>
    getBookDisplayName(book, sprintf).toLowerCase().includes(keyword.toLowerCase()),
  )
  return (
    <StatusView status={books ? 'ready' : 'loading'} onRetry={() => void list.refresh()}>
      {books && books.length > 0 && <BookRows books={books} onTap={onTap} />}
      {status === 'failed' ? (
        <FailedView onRetry={() => void list.refresh()} />
      ) : (
        books?.length === 0 && <EmptyView isSearch={keyword !== ''} />
      )}
    </StatusView>
  )
}
