import { useEffect, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordCollections } from '#/model/books/WordCollections'
import { WordImports } from '#/model/books/WordImports'
import { Navigator } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { Button } from '#/ui/style'
import { Toasts } from '#/ui/toast'
import { CollectionField } from '#/views/collections/CollectionField'
import { useCollectionChoice } from '#/views/collections/CollectionPicker'
import { cutAtLineEnd } from './cutAtLineEnd'
import styles from './ImportWordsPage.module.css'
import { parseWords } from './parseWords'

const longest = 1000

/** Adds a typed or pasted list of words to one of the learner's collections. */
export function ImportWordsPage({ initialBookId }: { initialBookId: string | undefined }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const imports = useService(WordImports)
  const collections = useService(WordCollections)
  const { showToast } = useService(Toasts)
  const { books, current } = useStore(collections, (state) => state)
  const [chosenId, setChosenId] = useState(initialBookId)
  const [text, setText] = useState('')
  const [isSaving, setSaving] = useState(false)
  const isMounted = useIsMounted()
  useEffect(() => {
    void collections.getCurrent().then(() => collections.load())
  }, [collections])

  const words = parseWords(text)
  const book = books.find(({ id }) => id === chosenId) ?? current ?? books[0]
  const chooseBook = useCollectionChoice(collections)

  /** A long list loses its last lines, a typed letter only itself. */
  const take = (written: string) => {
    const fitting = cutAtLineEnd(written, longest)
    const isList = written.length > text.length + 1
    const kept = fitting === written || (isList && fitting.length > text.length) ? fitting : text
    setText(kept)
    if (isList && kept !== written)
      showToast(sprintf('Only %s words fit at once. Import the others afterwards.', parseWords(kept).length))
  }

  const save = async () => {
    if (!book) return
    setSaving(true)
    const result = await imports.add(words, book.id)
    if (!isMounted.current) return
    setSaving(false)
    const { addedCount = 0, existingCount = 0, failedCount = words.length } = result ?? {}
    if (addedCount > 0) showToast(sprintf('%s words added', addedCount))
    if (failedCount > 0) {
      showToast(sprintf('Failed to add %s words', failedCount), { align: 'center', offset: addedCount > 0 ? 60 : 0 })
    } else if (addedCount > 0) navigator.pop()
    else if (existingCount > 0) showToast(sprintf('All words already exist'))
  }
  const left = longest - text.length
  return (
    <BasePage
      title={sprintf('Import Words')}
      leading={<CloseIconPanel />}
      isResizedForKeyboard
      actions={
        <Button
          variant="text"
          className={styles.save}
          disabled={words.length === 0 || !book}
          isBusy={isSaving}
          onClick={() => void save()}
        >
          {sprintf('Save')}
        </Button>
      }
    >
      <div className={styles.page}>
        <CollectionField
          book={book}
          hint={sprintf('Vocabulary Books')}
          onTap={() =>
            void chooseBook(sprintf('Vocabulary Books'), { currentId: book?.id }).then((id) => id && setChosenId(id))
          }
        />
        <div>
          <textarea
            className={styles.input}
            lang="en"
            dir={text === '' ? undefined : 'auto'}
            value={text}
            placeholder={sprintf('Enter words, one per line')}
            aria-label={sprintf('Enter words, one per line')}
            onChange={({ target }) => take(target.value)}
          />
          <p className={styles.left} data-few={left < 100 || undefined}>
            {sprintf('%s characters remaining', left)}
          </p>
        </div>
        {words.length > 0 && (
          <section className={styles.words}>
            <h2>{sprintf('%s words will be imported', words.length)}</h2>
            <ul>
              {words.map((word) => (
                <li key={word}>
                  <bdi lang="en">{word}</bdi>
                </li>
              ))}
            </ul>
          </section>
        )}
      </div>
    </BasePage>
  )
}
