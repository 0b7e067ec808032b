import { useEffect, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { CollectionBooks } from '#/model/books/CollectionBooks'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { type UserGlossaryBook, UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { Icon } from '#/ui/icon'
import { GroupPanel } from '#/ui/panel'
import { Button, IconButton } from '#/ui/style'
import { CollectionRow } from './CollectionRow'
import styles from './GlossaryBookSelectorSheet.module.css'
import { useBookManagement } from './useBookManagement'

/** The learner's collections: to choose the one in use, and to create, rename and delete them. */
export function GlossaryBookSelectorSheet({ onClose }: { onClose: () => void }) {
  const sprintf = useSprintf()
  const glossary = useService(GlossaryProvider)
  const collections = useService(CollectionBooks)
  const { userGlossaryBooks: books, currentListBook } = useStore(collections, (state) => state)
  const counts = useWordCounts(books)
  const { createBook, showBookOptions } = useBookManagement()
  useEffect(() => void collections.loadUserGlossaryBooks(), [collections])

  const choose = async ({ id }: UserGlossaryBook) => {
    if (id !== currentListBook?.id) await glossary.switchListGlossaryBook(id)
    onClose()
  }
  return (
    <div className={styles.sheet}>
      <GroupPanel padding="0">
        {books.map((book) => (
          <CollectionRow
            key={book.id}
            book={book}
            count={counts.get(book.id)}
            isCurrent={book.id === currentListBook?.id}
            onTap={() => void choose(book)}
          >
            <IconButton
              label={`${sprintf('More')}: ${getBookDisplayName(book, sprintf)}`}
              onClick={() => void showBookOptions(book)}
            >
              <Icon name="more_vert" size={20} />
            </IconButton>
          </CollectionRow>
        ))}
      </GroupPanel>
      <Button
        onClick={() => {
          onClose()
          void createBook()
        }}
      >
        {sprintf('New Vocabulary Book')}
      </Button>
    </div>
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
