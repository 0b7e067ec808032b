import { useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentenceCollections } from '#/model/sentences/SentenceCollections'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import { Icon } from '#/ui/icon'
import { Sheets } from '#/ui/sheet'
import { CollectionPicker } from '#/views/collections/CollectionPicker'
import { CollectionRow } from '#/views/collections/CollectionRow'
import { useFolderManagement } from './useFolderManagement'

/** Lets the learner choose what the library shows, and create, rename and delete folders. */
export function useFolderSheet() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return () =>
    void sheets.showCustomModalBottomSheet(({ close }) => <FolderSheet onClose={close} />, {
      title: sprintf('Folders'),
    })
}

function FolderSheet({ onClose }: { onClose: () => void }) {
  const sprintf = useSprintf()
  const provider = useService(SentenceProvider)
  const folders = useService(SentenceCollections)
  const { current, showAll } = useStore(folders, (state) => state)
  const { createBook, showBookOptions } = useFolderManagement()
  useEffect(() => void folders.load({ forceRefresh: true }), [folders]) // the backend counts the sentences
  const create = () => {
    onClose()
    void createBook()
  }
  return (
    <CollectionPicker
      collections={folders}
      currentId={current?.id}
      countOf={({ sentenceCount }) => sentenceCount}
      onChoose={(id) => {
        void provider.choose(id)
        onClose()
      }}
      create={{ text: sprintf('Create Folder'), onTap: create }}
      onMore={(folder) => void showBookOptions(folder)}
    >
      <CollectionRow
        title={sprintf('Recent')}
        icon={<Icon name="datetime" size={20} />}
        isCurrent={showAll}
        onTap={() => {
          provider.showAllSentences()
          onClose()
        }}
      />
    </CollectionPicker>
  )
}
