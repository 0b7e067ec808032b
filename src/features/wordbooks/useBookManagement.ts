/*
 * Ties the shared collection management to word collections: it supplies the source of the
 * collections, a way to count and to delete, and the texts, while the shared hook provides what is
 * returned.
 */
import { useService } from '#/base/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { WordCollections } from '#/model/books/WordCollections'
import { useCollectionManagement } from '#/views/collections/useCollectionManagement'

/** Creates, renames and deletes the learner's collections of words. */
export function useBookManagement() {
  const repository = useService(UserGlossaryBookRepository)
  const glossary = useService(GlossaryProvider)
  return useCollectionManagement({
    collections: useService(WordCollections),
    // Both calls go through their service inside an arrow function, so a method there keeps its
    // `this`.
    countItems: (book) => repository.getWordCount(book),
    deleteBook: (id) => glossary.deleteBook(id),
    texts: {
      create: 'New Vocabulary Book',
      nameHint: 'Enter vocabulary book name',
      edit: 'Rename',
      delete: 'Delete Vocabulary Book',
      deletesItems: 'This will also delete %s words in this vocabulary book.',
    },
  })
}
