import { useEffect, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { SentenceCollections } from '#/model/sentences/SentenceCollections'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import { SentenceTranslations } from '#/model/sentences/SentenceTranslations'
import { WordCountTextField } from '#/ui/input'
import { Navigator } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { Button, IconButton, Mark } from '#/ui/style'
import { Toasts } from '#/ui/toast'
import { CollectionField } from '#/views/collections/CollectionField'
import { useCollectionChoice } from '#/views/collections/CollectionPicker'
import { TranslateButton } from '#/views/sentences/TranslateButton'
import styles from './AddSentencePage.module.css'
import { limitText, mostCharacters, mostSentences, type SplitSentence, splitSentences } from './splitSentences'
import { useFolderManagement } from './useFolderManagement'

/** Adds typed or pasted sentences to a folder, one in each line. */
export function AddSentencePage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const provider = useService(SentenceProvider)
  const translations = useService(SentenceTranslations)
  const { showToast } = useService(Toasts)
  const { folder, chooseFolder } = useFolder()
  const isChinese = useStore(useService(AppLocalizations), ({ localeCode }) => localeCode === 'zh_CN')
  const isMounted = useIsMounted()
  const [text, setText] = useState('')
  const [sentences, setSentences] = useState<readonly SplitSentence[]>([])
  /** Of a single sentence. Several have their own. */
  const [translation, setTranslation] = useState('')
  const [isSaving, setSaving] = useState(false)
  /** The one that is being translated. */
  const [translating, setTranslating] = useState<string>()

  const isSingle = sentences.length < 2
  const active = sentences.filter(({ isRemoved }) => !isRemoved)
  const change = (sentence: SplitSentence, values: Partial<SplitSentence>) =>
    setSentences((all) => all.map((other) => (other === sentence ? { ...other, ...values } : other)))

  const take = (written: string) => {
    const { text: kept, excess } = limitText(written)
    setText(kept)
    setSentences((before) => splitSentences(kept, before))
    if (excess === 'sentences') showToast(sprintf('Up to %s sentences can be added', mostSentences))
    if (excess === 'characters') showToast(sprintf('Sentence cannot exceed %s characters', mostCharacters))
  }

  const save = async () => {
    if (sentences.length === 0) return showToast(sprintf('Please enter a sentence'))
    if (!folder) return showToast(sprintf('Please select a folder'))
    const count = active.length
    if (count === 0) return showToast(sprintf('No sentences to add'))
    setSaving(true)
    const added = active.map((sentence) => ({
      sentence: sentence.text,
      translation: (isSingle ? translation : sentence.translation).trim() || undefined,
      sourceType: 'manual' as const,
    }))
    const isKept = await provider.addSentences(added, folder.id)
    if (!isMounted.current) return
    setSaving(false)
    if (isKept) {
      showToast(isSingle ? sprintf('Sentence added') : sprintf('Added %s sentences', count))
      navigator.pop()
    } else showToast(isSingle ? sprintf('Failed to add sentence') : sprintf('Failed to add %s sentences', count))
  }

  const translate = async () => {
    if (sentences.length === 0) return showToast(sprintf('Please enter a sentence'))
    for (const { text } of active) {
      setTranslating(text)
      const found = await translations.translate(text)
      if (!isMounted.current) return
      if (found && isSingle) setTranslation(found)
      // The learner may have changed the others meanwhile.
      else if (found)
        setSentences((all) => all.map((other) => (other.text === text ? { ...other, translation: found } : other)))
    }
    setTranslating(undefined)
  }

  const left = mostCharacters - text.length
  const translateButton = <TranslateButton isTranslating={translating !== undefined} onTap={() => void translate()} />
  const advice = sprintf('Enter sentence, use line breaks to add multiple')
  const hint = isChinese ? advice : `${sprintf('English')} · ${advice} · ≤${mostSentences} ${sprintf('Sentences')}`
  return (
    <BasePage
      title={sprintf('Add Sentence')}
      leading={<CloseIconPanel />}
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
            onChange={take}
            hintText={hint}
            minLines={3}
            maxLines={5}
            showCounter={false}
            lang="en"
            autoFocus
          />
          <p className={styles.left} data-few={left < 100 || undefined}>
            {sprintf('%s characters remaining', left)}
          </p>
        </div>
        {isSingle ? (
          <section className={styles.translation}>
            <div className={styles.heading}>
              <h2>{sprintf('Translation (optional)')}</h2>
              {translateButton}
            </div>
            <WordCountTextField
              value={translation}
              onChange={setTranslation}
              hintText={sprintf('Enter translation')}
              minLines={2}
              maxLines={3}
              showCounter={false}
            />
          </section>
        ) : (
          <section className={styles.translation}>
            <div className={styles.heading}>
              <h2>{sprintf('Split Sentences with count', active.length)}</h2>
              {translateButton}
            </div>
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
                          onClick={() => change(sentence, { isRemoved: true })}
                        >
                          <Mark shape="close" size={16} />
                        </IconButton>
                      </div>
                      <WordCountTextField
                        value={sentence.translation}
                        onChange={(translation) => change(sentence, { translation })}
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
            {active.length > 0 && (
              <p className={styles.count}>{sprintf('%s sentences will be added', active.length)}</p>
            )}
          </section>
        )}
      </div>
    </BasePage>
  )
}

/** The folder for the new sentences: the one in use, until the learner chooses another. */
function useFolder() {
  const sprintf = useSprintf()
  const folders = useService(SentenceCollections)
  const { books, current } = useStore(folders, (state) => state)
  const { createBook } = useFolderManagement()
  const choose = useCollectionChoice(folders, { text: sprintf('Create Folder'), onTap: () => void createBook() })
  const [chosenId, setChosenId] = useState<string>()
  const folder = books.find(({ id }) => id === chosenId) ?? current ?? books.find(({ isDefault }) => isDefault)
  useEffect(() => void folders.getTarget().then(() => folders.load()), [folders])

  const chooseFolder = async () => {
    const id = await choose(sprintf('Folders'), { currentId: folder?.id })
    if (id) setChosenId(id)
  }
  return { folder, chooseFolder }
}
