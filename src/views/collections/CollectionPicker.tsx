import { type ReactNode, useEffect, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import type { Collection } from '#/model/collections/CollectionRepository'
import type { Collections } from '#/model/collections/Collections'
import { Button, IconButton, Mark } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { StatusView } from '#/ui/loading'
import { GroupPanel } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'
import styles from './CollectionPicker.module.css'
import { CollectionRow } from './CollectionRow'

interface CollectionPickerProps<Book extends Collection> {
  collections: Collections<Book>
  /** Stands out. */
  currentId: string | undefined
  /** Whether that one can be chosen as well. */
  isCurrentEnabled?: boolean
  countOf?: (book: Book) => number | null | undefined
  onChoose: (id: string) => void
  /** Changes a collection. Each row has a button for it then. */
  onMore?: (book: Book) => void
  /** Rows above the collections. */
  children?: ReactNode
  /** A button below them, which leads elsewhere. */
  create?: { readonly text: string; readonly onTap: () => void }
}

/** The learner's collections of one kind, to choose from. */
export function CollectionPicker<Book extends Collection>({
  collections,
  currentId,
  isCurrentEnabled = true,
  countOf,
  onChoose,
  onMore,
  children,
  create,
}: CollectionPickerProps<Book>) {
  const sprintf = useSprintf()
  const books = useStore(collections, (state) => state.books)
  const [isRead, setRead] = useState(false)
  const isMounted = useIsMounted()
  const load = async () => {
    setRead(false)
    await collections.getCurrent() // makes the default one
    await collections.load()
    if (isMounted.current) setRead(true)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => void load(), [])

  // There is always the default one. Without any, they couldn't be read.
  const status = books.length > 0 ? 'ready' : isRead ? 'failed' : 'loading'
  return (
    <div className={styles.picker}>
      <GroupPanel padding="0">
        {children}
        <StatusView status={status} onRetry={() => void load()}>
          {books.map((book) => {
            const isCurrent = book.id === currentId
            return (
              <CollectionRow
                key={book.id}
                book={book}
                count={countOf?.(book) ?? 0}
                isCurrent={isCurrent}
                isEnabled={isCurrentEnabled || !isCurrent}
                onTap={() => onChoose(book.id)}
              >
                {onMore ? (
                  <IconButton
                    label={`${sprintf('More')}: ${getBookDisplayName(book, sprintf)}`}
                    onClick={() => onMore(book)}
                  >
                    <Icon name="more_vert" size={20} />
                  </IconButton>
                ) : (
                  isCurrent && (
                    <span className={styles.check}>
                      <Mark shape="check" />
                    </span>
                  )
                )}
              </CollectionRow>
            )
          })}
        </StatusView>
      </GroupPanel>
      {create && <Button onClick={create.onTap}>{create.text}</Button>}
    </div>
  )
}

/** Asks in a sheet for one of the learner's collections, and answers with its id. */
export function useCollectionChoice<Book extends Collection>(
  collections: Collections<Book>,
  create?: CollectionPickerProps<Book>['create'],
) {
  const sheets = useService(Sheets)
  return (
    title: string,
    options: Pick<CollectionPickerProps<Book>, 'currentId' | 'isCurrentEnabled' | 'countOf'>,
  ): Promise<string | undefined> =>
    sheets.showCustomModalBottomSheet<string>(
      ({ close }) => {
        const leave = () => {
          close()
          create?.onTap()
        }
        return (
          <CollectionPicker
            collections={collections}
            onChoose={close}
            create={create && { ...create, onTap: leave }}
            {...options}
          />
        )
      },
      { title },
    )
}
