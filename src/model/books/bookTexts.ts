import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import type { Sprintf } from '#/i18n/AppLocalizations'

type Book = Pick<UserGlossaryBook, 'name' | 'description' | 'isDefault'>

/** What the default collection is called where it is stored. */
export const usualName = 'My Vocabulary'
export const usualDescription = 'Default Vocabulary Book'

/** The default collection has its name in the learner's language, unless it was given another. */
export const getBookDisplayName = (book: Omit<Book, 'description'> | undefined, sprintf: Sprintf): string =>
  book?.isDefault && (book.name ?? usualName) === usualName ? sprintf(usualName) : (book?.name ?? '')

/** Empty when there is none. */
export const getBookDisplayDescription = (book: Book | undefined, sprintf: Sprintf): string =>
  book?.isDefault && (book.description ?? usualDescription) === usualDescription
    ? sprintf(usualDescription)
    : (book?.description ?? '')
