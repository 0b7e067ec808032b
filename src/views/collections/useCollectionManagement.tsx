/*
 * Runs the dialogs for creating, editing and deleting collections, with the texts and the deletion
 * supplied for each kind. Creating and editing share one form, whose save callback answers true to
 * close it and false to keep it open. Editing and deleting are reached through the options of a
 * collection, and callers get just that menu and the creation.
 */
import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayDescription, getBookDisplayName } from '#/model/books/bookTexts'
import type { Collection } from '#/model/collections/CollectionRepository'
import type { Collections } from '#/model/collections/Collections'
import { Dialogs } from '#/ui/dialog'
import { Icon } from '#/ui/icon'
import { Loading } from '#/ui/loading'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { CollectionForm, type CollectionTexts } from './CollectionForm'

interface CollectionKind<Book extends Collection> {
  readonly collections: Collections<Book>
  /** How many items it holds. */
  readonly countItems: (book: Book) => Promise<number>
  /**
   * Comes with the kind, while creating and renaming go through the collections themselves.
   */
  readonly deleteBook: (id: string) => Promise<boolean>
  readonly texts: {
    readonly create: TextKey
    readonly nameHint: TextKey
    readonly edit: TextKey
    readonly delete: TextKey
    /** What a number of items has to do with it. */
    readonly deletesItems: TextKey
  }
}

/** Creates, renames and deletes the learner's collections of one kind. */
export function useCollectionManagement<Book extends Collection>(kind: CollectionKind<Book>) {
  const { collections, countItems, texts } = kind
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const sheets = useService(Sheets)
  const { showToast } = useService(Toasts)

  const createBook = () => {
    const create = async ({ name, description }: CollectionTexts) => {
      // An empty description is left out rather than stored as an empty text.
      const book = await collections.create(name, description || undefined)
      showToast(sprintf(book ? 'Folder created' : 'Failed to create folder'))
      // Tells the form whether to close; after a failure it stays open beneath the toast.
      return book !== undefined
    }
    return sheets.showCustomModalBottomSheet(
      ({ close }) => (
        <CollectionForm
          nameHint={sprintf(texts.nameHint)}
          confirmText={sprintf('Create')}
          onSave={create}
          onClose={close}
        />
      ),
      { title: sprintf(texts.create) },
    )
  }

  const renameBook = (book: Book) => {
    // These are display texts, which may differ from the stored ones, so the comparisons below are
    // made against what the learner saw in the form.
    const shown = { name: getBookDisplayName(book, sprintf), description: getBookDisplayDescription(book, sprintf) }
    // Here texts means what the form hands over and hides the texts of the kind, which the sheet's
    // title below still uses.
    const rename = async (texts: CollectionTexts) => {
      // What stays as it is keeps its translations.
      const name = texts.name === shown.name ? (book.name ?? shown.name) : texts.name
      // Undefined stands for an untouched description. A cleared one differs from what was shown
      // and goes on as an empty string, so it counts as a change.
      const description = texts.description === shown.description ? undefined : texts.description
      const isUnchanged = name === book.name && description === undefined
      // Nothing is sent when nothing changed. If a stored name "a" is shown as "A" and left so,
      // name is "a" again, and the form closes as after a success.
      const isDone = isUnchanged || (await collections.rename(book.id, name, description))
      if (!isDone) showToast(sprintf('Failed to update name'))
      return isDone
    }
    return sheets.showCustomModalBottomSheet(
      ({ close }) => (
        <CollectionForm
          nameHint={sprintf('Enter new name')}
          confirmText={sprintf('Confirm')}
          initial={shown}
          onSave={rename}
          onClose={close}
        />
      ),
      { title: sprintf(texts.edit) },
    )
  }

  const deleteBook = async (book: Book) => {
    // Counted before the question, so that the learner learns what goes along with the collection.
    // With 0 items the second paragraph is left out.
    const count = await countItems(book)
    const messages = [
      sprintf(
        'Are you sure you want to delete「%s」? This action cannot be undone.',
        getBookDisplayName(book, sprintf),
      ),
      ...(count > 0 ? [sprintf(texts.deletesItems, count)] : []),
    ]
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf(texts.delete),
      message: messages.join('\n\n'),
      positiveText: sprintf('Delete'),
      negativeText: sprintf('Cancel'),
      isDestructive: true,
      maxWidth: 340,
    })
    if (!isConfirmed) return
    // The loading notice covers the deletion only, not the question before it. Success brings no
    // toast, failure does.
    const isDeleted = await loading.during(kind.deleteBook(book.id), sprintf('Deleting...'))
    if (!isDeleted) showToast(sprintf('Failed to delete'))
  }

  const showBookOptions = async (book: Book) => {
    // The value of each option is the function to run, so the answer can be called directly. The
    // default collection gets no deletion, and closing the sheet without a choice leaves change
    // undefined.
    const change = await sheets.showListOptionsBottomSheet({
      label: getBookDisplayName(book, sprintf),
      options: [
        { value: renameBook, label: sprintf('Edit'), icon: <Icon name="edit" size={16} /> },
        ...(book.isDefault
          ? []
          : [
              {
                value: deleteBook,
                label: sprintf('Delete'),
                icon: <Icon name="list_item_delete" size={16} />,
                isDestructive: true,
              },
            ]),
      ],
    })
    await change?.(book)
  }
  return { createBook, showBookOptions }
}
