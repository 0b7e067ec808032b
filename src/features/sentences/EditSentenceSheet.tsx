/*
 * A form that begins with the kept sentence and translation and holds both as local drafts until
 * it is submitted. Translating sends the sentence as it now stands and replaces the translation
 * draft without saving it. A save closes the sheet only if it succeeds, so a failed one leaves the
 * typed text in place for another try.
 */
import { useState } from 'react'
import { useBusy, useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import { SentenceTranslations } from '#/model/sentences/SentenceTranslations'
import { WordCountTextField } from '#/ui/controls'
import { BottomSheetActions } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import styles from './EditSentenceSheet.module.css'
import { translationProblems } from './SentenceDraft'
import { TranslationField } from './TranslationField'

const longest = 1500

interface EditSentenceSheetProps {
  id: string
  sentence: string
  translation: string
  onClose: () => void
}

/** Changes a kept sentence and its translation. */
export function EditSentenceSheet({ id, onClose, ...before }: EditSentenceSheetProps) {
  const sprintf = useSprintf()
  const provider = useService(SentenceProvider)
  const translations = useService(SentenceTranslations)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  // The props only give the starting values. If they change while the sheet is open, the drafts
  // stay as they are.
  const [sentence, setSentence] = useState(before.sentence)
  const [translation, setTranslation] = useState(before.translation)
  const [isSaving, whileSaving] = useBusy()
  const [isTranslating, whileTranslating] = useBusy()
  // Checks, saving and translating use the trimmed text, but the counter below the field takes the
  // raw one: two letters with a space on either side count as 4 and are sent as 2.
  const text = sentence.trim()

  const save = async () => {
    if (!text) return showToast(sprintf('Please enter a sentence'))
    const changed = { sentence: text, translation: translation.trim() }
    const isSaved = await whileSaving(provider.updateSentence(id, changed))
    // If the sheet was closed during the save, neither the toast nor a second onClose should
    // follow.
    if (!isMounted.current) return
    showToast(sprintf(isSaved ? 'Sentence updated' : 'Failed to update sentence'))
    if (isSaved) onClose()
  }
  const translate = async () => {
    if (!text) return showToast(sprintf('Please enter a sentence'))
    const found = await whileTranslating(translations.translate(text))
    // An empty answer leaves the present translation alone. Undefined is reported as unreached,
    // and any other falsy result, such as an empty string, as missing.
    if (found) setTranslation(found)
    else showToast(sprintf(translationProblems[found === undefined ? 'unreached' : 'missing']))
  }
  return (
    <form
      className={styles.sheet}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew, and the
        // drafts would be lost.
        event.preventDefault()
        void save()
      }}
    >
      <div>
        <WordCountTextField
          value={sentence}
          onChange={setSentence}
          hintText={sprintf('Enter sentence')}
          minLines={2}
          maxLines={4}
          maxLength={longest}
          showCounter={false}
          lang="en"
        />
        <p className={styles.length}>{`${sentence.length}/${longest}`}</p>
      </div>
      <TranslationField
        value={translation}
        onChange={setTranslation}
        isTranslating={isTranslating}
        onTranslate={() => void translate()}
      />
      <BottomSheetActions confirmText={sprintf('Save')} isBusy={isSaving} onCancel={onClose} />
    </form>
  )
}
