import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { WordCollections } from '#/model/books/WordCollections'
import { Button, IconButton } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { Icon, LineIcon, signs } from '#/ui/icon'
import type { Selection } from '#/ui/list'
import { Toasts } from '#/ui/toast'
import { useCollectionChoice } from '#/views/collections/CollectionPicker'
import styles from './BatchOperationBar.module.css'

/** What can be done with the chosen words. Those with which it fails stay chosen. */
export function BatchOperationBar({ selection }: { selection: Selection }) {
  const sprintf = useSprintf()
  const glossary = useService(GlossaryProvider)
  const dialogs = useService(Dialogs)
  const { showToast } = useService(Toasts)
  const books = useService(WordCollections)
  const chooseBook = useCollectionChoice(books)
  const { chosen: words } = selection

  const remove = async () => {
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf('Delete'),
      message: sprintf('Are you sure you want to delete selected words?'),
      positiveText: sprintf('Delete'),
      negativeText: sprintf('Cancel'),
      isDestructive: true,
    })
    if (!isConfirmed) return
    const failed = await glossary.removeWords(words)
    if (failed > 0) showToast(sprintf('Failed to delete %s words', failed))
    else selection.end()
  }
  const move = async () => {
    const bookId = await chooseBook(sprintf('Move to Vocabulary Book'), {
      currentId: books.state.current?.id,
      isCurrentEnabled: false,
    })
    if (!bookId) return
    const loading = dialogs.showLoading()
    const failed = await glossary.moveWordsToBook(words, bookId).finally(() => loading.close())
    if (failed > 0) showToast(sprintf('Failed to move %s words', failed))
    else selection.end()
  }
  return (
    <div className={styles.bar} role="toolbar" aria-label={sprintf('Edit')}>
      <Button variant="text" onClick={selection.toggleAll}>
        {sprintf(selection.isAll ? 'Deselect All' : 'Select All')}
      </Button>
      <span className={styles.count}>{sprintf('Selected %s', words.length)}</span>
      <IconButton label={sprintf('Move to Vocabulary Book')} disabled={words.length === 0} onClick={() => void move()}>
        <LineIcon path={signs.intoFolder} />
      </IconButton>
      <IconButton
        label={sprintf('Delete')}
        className={styles.delete}
        disabled={words.length === 0}
        onClick={() => void remove()}
      >
        <Icon name="list_item_delete" size={22} />
      </IconButton>
    </div>
  )
}
