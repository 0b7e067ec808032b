/*
 * Lets the learner type sentences, translate them and save them to a folder. The text, the
 * sentences split from it and their translations live in a SentenceDraft, opened once for the page
 * and closed with it. The page writes to the draft and is redrawn from its store. A single
 * sentence gets one translation field, otherwise each sentence has a row where it can be
 * translated or removed. Saving finds a folder first, then stores the draft, and closes the page
 * only on success.
 */
import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useBusy, useIsMounted, useService, useServices, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { SentenceCollections } from '#/model/sentences/SentenceCollections'
import { Button, CharactersLeft, IconButton, Mark, WordCountTextField } from '#/ui/controls'
import { Navigator, useRoute } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { CollectionField, useTarget } from '#/views/collections/CollectionField'
import styles from './AddSentencePage.module.css'
import { SentenceDraft, translationProblems } from './SentenceDraft'
import { mostCharacters, mostSentences } from './splitSentences'
import { TranslationField, TranslationHeading } from './TranslationField'
import { useFolderManagement } from './useFolderManagement'

/** Adds typed or pasted sentences to a folder, one in each line. */
export function AddSentencePage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const { showToast } = useService(Toasts)
  const { createBook } = useFolderManagement()
  const clock = useService(Clock)
  const folders = useService(SentenceCollections)
  const [folder, chooseFolder] = useTarget(folders, {
    title: sprintf('Folders'),
    create: { text: sprintf('Create Folder'), onTap: () => void createBook() },
  })
  const isChinese = useStore(useService(AppLocalizations), ({ localeCode }) => localeCode === 'zh_CN')
  const isMounted = useIsMounted()
  const services = useServices()
  const [draft] = useState(() => SentenceDraft.open(services))
  const { text, sentences, translation, translating } = useStore(draft, (state) => state)
  const [isSaving, whileSaving] = useBusy()
  useEffect(() => () => draft.close(), [draft])

  // Both are read from the draft itself and not from its state. They stay current because the
  // useStore call above redraws the page when the state changes.
  const { isSingle, wanted } = draft
  const write = (written: string) => {
    // The draft answers with the limit that was exceeded, if there was one. The field shows the
    // draft's text and not the typed one, so the learner sees what the draft has made of it.
    const excess = draft.write(written)
    if (excess === 'sentences') showToast(sprintf('Up to %s sentences can be added', mostSentences))
    if (excess === 'characters') showToast(sprintf('Sentence cannot exceed %s characters', mostCharacters))
  }
  /** Nothing without a folder. */
  const keep = async () => {
    // If no folder is chosen, this waits for the collections to supply one. If they have none, the
    // empty value is returned and draft.save isn't called.
    const target = folder ?? (await folders.waitForTarget(clock))
    return target && draft.save(target.id)
  }
  const save = async () => {
    if (sentences.length === 0) return showToast(sprintf('Please enter a sentence'))
    // The number of wanted sentences is checked apart from the list above, because removed
    // sentences stay in that list with isRemoved set. A text whose sentences were all removed so
    // gets a message of its own.
    const count = wanted.length
    if (count === 0) return showToast(sprintf('No sentences to add'))
    // The busy state covers the wait for a folder as well as the saving.
    const isKept = await whileSaving(keep())
    if (!isMounted.current) return
    // There are three outcomes: undefined for no folder, false for a failed save and true for
    // success. The first has to be singled out here, or it would be reported as a failed save.
    if (isKept === undefined) return showToast(sprintf('Please select a folder'))
    if (isKept) {
      showToast(isSingle ? sprintf('Sentence added') : sprintf('Added %s sentences', count))
      // Names this page by its id instead of popping whatever is on top, which may be another page
      // after the wait.
      navigator.close(id)
    } else showToast(isSingle ? sprintf('Failed to add sentence') : sprintf('Failed to add %s sentences', count))
  }
  const translate = async () => {
    if (sentences.length === 0) return showToast(sprintf('Please enter a sentence'))
    // Only a problem is returned. The translations themselves arrive through the draft's store.
    const problem = await draft.translate()
    if (problem) showToast(sprintf(translationProblems[problem]))
  }

  // The draft's translating value is the text of the sentence being worked on, and undefined means
  // idle. The rows compare it with their own text, so two equal sentences both show the hint that
  // they are being translated.
  const translated = { isTranslating: translating !== undefined, onTranslate: () => void translate() }
  const advice = sprintf('Enter sentence, use line breaks to add multiple')
  // In zh_CN the advice stands alone. In other languages the hint also names English and the
  // highest number of sentences, parted by dots.
  const hint = isChinese ? advice : `${sprintf('English')} · ${advice} · ≤${mostSentences} ${sprintf('Sentences')}`
  // Removed sentences are skipped while drawing instead of being filtered out first, which keeps
  // the index keys stable. With three sentences, removing the second leaves the keys 0 and 2, so
  // the third row keeps its own field and focus.
  return (
    <BasePage
      title={sprintf('Add Sentence')}
      leading={<CloseIconPanel />}
      decoration="right"
      isResizedForKeyboard
      actions={
        <Button variant="text" className={styles.save} isBusy={isSaving} onClick={() => void save()}>
          {sprintf('Save')}
        </Button>
      }
    >
      <div className={styles.page}>
        <CollectionField book={folder} hint={sprintf('Select Folder')} onTap={() => void chooseFolder()} />
        <div>
          <WordCountTextField
            value={text}
            onChange={write}
            hintText={hint}
            minLines={3}
            maxLines={5}
            showCounter={false}
            lang="en"
            autoFocus
          />
          <CharactersLeft text={text} limit={mostCharacters} />
        </div>
        {isSingle ? (
          <TranslationField value={translation} onChange={draft.setTranslation} {...translated} />
        ) : (
          <section className={styles.translation}>
            <TranslationHeading {...translated}>
              {sprintf('Split Sentences with count', wanted.length)}
            </TranslationHeading>
            <ul className={styles.sentences}>
              {sentences.map(
                (sentence, index) =>
                  !sentence.isRemoved && (
                    // biome-ignore lint/suspicious/noArrayIndexKey: the same sentence may stand there twice
                    <li key={index} className={styles.sentence}>
                      <div className={styles.text}>
                        <p lang="en" dir="auto">
                          {sentence.text}
                        </p>
                        <IconButton
                          label={`${sprintf('Delete')}: ${sentence.text}`}
                          onClick={() => draft.change(sentence, { isRemoved: true })}
                        >
                          <Mark shape="close" size={16} />
                        </IconButton>
                      </div>
                      <WordCountTextField
                        value={sentence.translation}
                        onChange={(translation) => draft.change(sentence, { translation })}
                        hintText={sprintf(translating === sentence.text ? 'Translating...' : 'Translation (optional)')}
                        aria-label={`${sprintf('Enter translation')}: ${sentence.text}`}
                        minLines={1}
                        maxLines={3}
                        showCounter={false}
                      />
                    </li>
                  ),
              )}
            </ul>
            {wanted.length > 0 && (
              <p className={styles.count}>{sprintf('%s sentences will be added', wanted.length)}</p>
            )}
          </section>
        )}
      </div>
    </BasePage>
  )
}
