/*
 * Takes a list of words as text, previews what was recognised and saves it to the chosen
 * collection. The text is the source for everything: the preview, its count and the words that are
 * saved come from one parse of it on each render. Input passes through a length check before it
 * becomes state, and saving is possible once there is a book and at least one word. The outcome of
 * saving decides between closing the page and keeping it open with a message.
 */
import { useState } from 'react'
import { useBusy, useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordCollections } from '#/model/books/WordCollections'
import { WordImports } from '#/model/books/WordImports'
import { Button, CharactersLeft } from '#/ui/controls'
import { Navigator, useRoute } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { CollectionField, useTarget } from '#/views/collections/CollectionField'
import { cutAtLineEnd } from './cutAtLineEnd'
import styles from './ImportWordsPage.module.css'
import { parseWords } from './parseWords'

/**
 * Counted in characters of the whole text, line breaks included, and not in words.
 */
const longest = 1000

/** Adds a typed or pasted list of words to one of the learner's collections. */
export function ImportWordsPage({ initialBookId }: { initialBookId: string | undefined }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const imports = useService(WordImports)
  const collections = useService(WordCollections)
  const { showToast } = useService(Toasts)
  const [book, chooseBook] = useTarget(collections, { title: sprintf('Vocabulary Books'), initialId: initialBookId })
  const [text, setText] = useState('')
  const [isSaving, whileSaving] = useBusy()
  const isMounted = useIsMounted()
  const words = parseWords(text)

  /** A long list loses its last lines, a typed letter only itself. */
  const take = (written: string) => {
    const fitting = cutAtLineEnd(written, longest)
    // A change that adds more than one character at once is taken for a pasted list. Going from
    // 990 to 991 characters is typing, from 990 to 1200 a list.
    const isList = written.length > text.length + 1
    // With 1000 characters present, one more typed letter does not fit and the old text stays. A
    // paste that brings 200 characters to 1300 is cut, and the cut text is taken only if it is
    // longer than the 200 already there.
    const kept = fitting === written || (isList && fitting.length > text.length) ? fitting : text
    setText(kept)
    if (isList && kept !== written)
      showToast(sprintf('Only %s words fit at once. Import the others afterwards.', parseWords(kept).length))
  }

  const save = async () => {
    if (!book) return
    const result = await whileSaving(imports.add(words, book.id))
    // The learner may have left while the words were being saved. Then there is nothing to close,
    // and no message is shown.
    if (!isMounted.current) return
    // Without a result every word counts as failed: 5 words give a failedCount of 5 and the other
    // counts stay 0.
    const { addedCount = 0, existingCount = 0, failedCount = words.length } = result ?? {}
    if (addedCount > 0) showToast(sprintf('%s words added', addedCount))
    // With 3 added and 2 failed both messages appear, the second moved by 60 to keep clear of the
    // first. The page stays open on any failure, so the text is still there for another try. It
    // closes only when something was added and nothing failed.
    if (failedCount > 0) {
      showToast(sprintf('Failed to add %s words', failedCount), { align: 'center', offset: addedCount > 0 ? 60 : 0 })
    } else if (addedCount > 0) navigator.close(id)
    else if (existingCount > 0) showToast(sprintf('All words already exist'))
  }
  // The preview uses each word as its React key, which relies on parseWords giving each word once.
  return (
    <BasePage
      title={sprintf('Import Words')}
      leading={<CloseIconPanel />}
      decoration="right"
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
        <CollectionField book={book} hint={sprintf('Vocabulary Books')} onTap={() => void chooseBook()} />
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
          <CharactersLeft text={text} limit={longest} />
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
