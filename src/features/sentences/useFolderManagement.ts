import { useService } from '#/base/react'
import { SentenceCollections } from '#/model/sentences/SentenceCollections'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import { UserSentenceBookRepository } from '#/model/sentences/UserSentenceBookRepository'
import { useCollectionManagement } from '#/views/collections/useCollectionManagement'

/** Creates, renames and deletes the learner's folders of sentences. */
export function useFolderManagement() {
  const repository = useService(UserSentenceBookRepository)
  const provider = useService(SentenceProvider)
  return useCollectionManagement({
    collections: useService(SentenceCollections),
    countItems: (folder) => repository.getSentenceCount(folder),
    deleteBook: (id) => provider.deleteBook(id),
    texts: {
      create: 'New Folder',
      nameHint: 'Enter folder name',
      edit: 'Edit Folder',
      delete: 'Delete Sentence Folder',
      deletesItems: 'This will also delete %s sentences in this sentence folder.',
    },
  })
}
