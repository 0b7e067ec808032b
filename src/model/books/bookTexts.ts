import type { Sprintf, TextKey } from '#/i18n/AppLocalizations'
import type { Collection } from '#/model/collections/CollectionRepository'

type Book = Pick<Collection, 'name' | 'description' | 'isDefault'>

/** What the default collection of words is called where it is stored. */
export const usualName = 'My Vocabulary'
export const usualDescription = 'Default Vocabulary Book'

/** The same for sentences. */
export const usualSentenceName = 'My Sentences'
export const usualSentenceDescription = 'Default sentence collection'

const translated: readonly TextKey[] = [usualName, usualDescription, usualSentenceName, usualSentenceDescription]

/** A default collection has its texts in the learner's language, unless it was given others. */
function display(stored: string, isDefault: boolean, sprintf: Sprintf): string {
  const key = isDefault && translated.find((text) => text === stored)
  return key ? sprintf(key) : stored
}

export const getBookDisplayName = (book: Omit<Book, 'description'> | undefined, sprintf: Sprintf): string =>
  book ? display(book.name ?? (book.isDefault ? usualName : ''), book.isDefault, sprintf) : ''

/** Empty when there is none. */
export const getBookDisplayDescription = (book: Book | undefined, sprintf: Sprintf): string =>
  book ? display(book.description ?? (book.isDefault ? usualDescription : ''), book.isDefault, sprintf) : ''
