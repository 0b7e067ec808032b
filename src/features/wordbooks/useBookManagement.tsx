/*
 * Offers two actions to a page: creating a collection and opening the options of an existing one.
 * The options sheet leads on to renaming or deleting, which aren't returned themselves. Creating
 * and renaming share one form, whose save callback reports success as a boolean, and failures are
 * told in a toast. Deleting first counts the words, then asks, and only then calls the provider.
 */
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayDescription, getBookDisplayName } from '#/model/books/bookTexts'
import { CollectionBooks } from '#/model/books/CollectionBooks'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { type UserGlossaryBook, UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { Dialogs } from '#/ui/dialog'
import { Icon } from '#/ui/icon'
import { Loading } from '#/ui/loading'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { BookForm, type BookTexts } from './BookForm'

/** Creates, renames and deletes the learner's collections. */
export function useBookManagement() {
  const sprintf = useSprintf()
  const books = useService(CollectionBooks)
  const repository = useService(UserGlossaryBookRepository)
  const glossary = useService(GlossaryProvider)
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const sheets = useService(Sheets)
  const { showToast } = useService(Toasts)

  const createBook = () => {
    // A missing book means failure. The form gets `false` then, and the toast tells the learner.
    const create = async ({ name, description }: BookTexts) => {
      const book = await books.createUserGlossaryBook(name, description)
      showToast(sprintf(book ? 'Folder created' : 'Failed to create folder'))
      return book !== undefined
    }
    return sheets.showCustomModalBottomSheet(
      ({ close }) => (
        <BookForm
          nameHint={sprintf('Enter vocabulary book name')}
          confirmText={sprintf('Create')}
          onSave={create}
          onClose={close}
        />
      ),
      { title: sprintf('New Vocabulary Book') },
    )
  }

  const renameBook = (book: UserGlossaryBook) => {
    // The form starts with the texts as displayed, which may differ from the stored ones. They are
    // kept here so that `rename` can tell an edited text from an untouched one.
    const shown = { name: getBookDisplayName(book, sprintf), description: getBookDisplayDescription(book, sprintf) }
    const rename = async (texts: BookTexts) => {
      // What stays as it is keeps its translations.
      const name = texts.name === shown.name ? (book.name ?? shown.name) : texts.name
      // `undefined` stands for a description that wasn't edited, whereas one that was emptied is
      // passed on as an empty text.
      const description = texts.description === shown.description ? undefined : texts.description
      // With a name stored as `A` but shown as `B`, saving `B` gives `A` again. If the description
      // is untouched too, nothing is sent and the save counts as done.
      const isUnchanged = name === book.name && description === undefined
      const isDone = isUnchanged || (await books.updateUserGlossaryBookInfo(book.id, name, description))
      if (!isDone) showToast(sprintf('Failed to update name'))
      return isDone
    }
    return sheets.showCustomModalBottomSheet(
      ({ close }) => (
        <BookForm
          nameHint={sprintf('Enter new name')}
          confirmText={sprintf('Confirm')}
          initial={shown}
          onSave={rename}
          onClose={close}
        />
      ),
      { title: sprintf('Rename') },
    )
  }

  const deleteBook = async (book: UserGlossaryBook) => {
    // The count is needed for the question, so it is fetched before the dialog opens. If fetching
    // it fails, nothing has been deleted yet.
    const count = await repository.getWordCount(book)
    // An empty collection gets the question alone; otherwise the number of words follows as a
    // second paragraph.
    const messages = [
      sprintf(
        'Are you sure you want to delete「%s」? This action cannot be undone.',
        getBookDisplayName(book, sprintf),
      ),
      ...(count > 0 ? [sprintf('This will also delete %s words in this vocabulary book.', count)] : []),
    ]
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf('Delete Vocabulary Book'),
      message: messages.join('\n\n'),
      positiveText: sprintf('Delete'),
      negativeText: sprintf('Cancel'),
      isDestructive: true,
      maxWidth: 340,
    })
    if (!isConfirmed) return
    const dialog = loading.showLoading(sprintf('Deleting...'))
    // `finally` closes the loading dialog even when the deletion rejects. The toast below is for a
    // deletion that resolves without success.
    const isDeleted = await glossary.deleteUserGlossaryBook(book.id).finally(() => dialog.close())
    if (!isDeleted) showToast(sprintf('Failed to delete'))
  }

  const showBookOptions = async (book: UserGlossaryBook) => {
    // The value of each option is the function that carries it out, so the sheet's answer can be
    // called directly. The default collection gets no option to delete.
    const change = await sheets.showListOptionsBottomSheet({
      label: getBookDisplayName(book, sprintf),
      options: [
        { value: renameBook, label: sprintf('Edit'), icon: <Icon name="edit" size={16} /> },
        ...(book.isDefault
          ? []
          : [{ value: deleteBook, label: sprintf('Delete'), icon: <Icon name="list_item_delete" size={16} /> }]),
      ],
    })
    // Without a choice there is no function, and nothing happens.
    await change?.(book)
  }
  return { createBook, showBookOptions }
}
