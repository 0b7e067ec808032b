import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { BookList, type Category } from '#/model/books/BookList'
import type { GlossaryBook } from '#/model/books/GlossaryBookRepository'
import CommonStyle from '#/ui/controls/common.module.css'
import { EmptyView } from '#/ui/loading'
import { BookRows } from './BookRows'
import styles from './CatalogueBooks.module.css'

interface CatalogueBooksProps {
  category: Category
  onTap: (book: GlossaryBook) => void
}

/** The books of a category, or of one below it. Where a search finds none of them, it shows what the whole catalogue has. */
export function CatalogueBooks({ category: { id, subCategories }, onTap }: CatalogueBooksProps) {
  const sprintf = useSprintf()
  const list = useService(BookList)
  const found = useStore(list, (state) => state.books)
  const isSearch = useStore(list, (state) => state.keyword !== '')
  const [chosenId, setChosenId] = useState<number>()
  const chosen = subCategories.find((category) => category.id === chosenId)
  const ids = chosen ? [chosen.id] : [id, ...subCategories.map((category) => category.id)]
  const own = found.filter(({ categoryId }) => ids.includes(categoryId))
  const books = own.length > 0 || !isSearch ? own : found
  const choices = subCategories.length > 0 ? [undefined, ...subCategories] : []
  return (
    <>
      {choices.length > 0 && (
        <div className={styles.choices}>
          {choices.map((category) => (
            <button
              key={category?.id ?? 'all'}
              type="button"
              className={`${CommonStyle.touchTarget} ${styles.choice}`}
              aria-pressed={category === chosen}
              onClick={() => setChosenId(category?.id)}
            >
              {category?.name ?? sprintf('All')}
            </button>
          ))}
        </div>
      )}
      {books.length > 0 ? <BookRows books={books} onTap={onTap} /> : <EmptyView isSearch={isSearch} />}
    </>
  )
}
