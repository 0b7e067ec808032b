import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { type CoveredBook, UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'

/** The picture on a book. A copy has the one that it began with until that of its publisher is known. */
export function useCoverUrl(book: (CoveredBook & { readonly id: string }) | undefined): string | null | undefined {
  const books = useService(UserGlossaryBookRepository)
  const [published, setPublished] = useState<{ readonly id: string; readonly coverUrl: string | null }>()
  useEffect(() => {
    if (book?.type !== 'system') return
    let isWanted = true
    void books.getCoverUrl(book).then((coverUrl) => isWanted && setPublished({ id: book.id, coverUrl }))
    return () => {
      isWanted = false
    }
  }, [books, book])
  return published && published.id === book?.id ? published.coverUrl : book?.coverUrl
}
