import { useEffect, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { type UserGlossaryBook, UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { WordCollections } from '#/model/books/WordCollections'
import { CollectionPicker } from '#/views/collections/CollectionPicker'
import { useBookManagement } from './useBookManagement'

/** The learner's collections: to choose the one in use, and to create, rename and delete them. */
export function GlossaryBookSelectorSheet({ onClose }: { onClose: () => void }) {
  const sprintf = useSprintf()
  const glossary = useService(GlossaryProvider)
  const collections = useService(WordCollections)
  const { books, current } = useStore(collections, (state) => state)
  const counts = useWordCounts(books)
  const { createBook, showBookOptions } = useBookManagement()

  const choose = async (id: string) => {
    if (id !== current?.id) await glossary.choose(id)
    onClose()
  }
  const create = () => {
    onClose()
    void createBook()
  }
  return (
    <CollectionPicker
      collections={collections}
      currentId={current?.id}
      countOf={({ id }) => counts.get(id)}
      onChoose={(id) => void choose(id)}
      create={{ text: sprintf('New Vocabulary Book'), onTap: create }}
      onMore={(book) => void showBookOptions(book)}
    />
  )
}

/** By the ids of the books. One that can't be counted has none. */
function useWordCounts(books: readonly UserGlossaryBook[]): ReadonlyMap<string, number> {
  const repository = useService(UserGlossaryBookRepository)
  const [counts, setCounts] = useState<ReadonlyMap<string, number>>(new Map())
  const isMounted = useIsMounted()
  useEffect(() => {
    const count = async (book: UserGlossaryBook) => {
      const words = await repository.getWordCount(book)
      if (isMounted.current) setCounts((others) => new Map(others).set(book.id, words))
    }
    for (const book of books) void count(book)
  }, [repository, books, isMounted])
  return counts
}
