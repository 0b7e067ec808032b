/*
 * Shows the two text fields shared by creating and editing a collection, and hands the trimmed
 * texts to the caller. The caller does the saving and answers whether it worked; the form closes
 * itself only on success, so a failed attempt loses nothing that was typed.
 */
import { useState } from 'react'
import { useBusy, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordCountTextField } from '#/ui/controls'
import { BottomSheetActions } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import styles from './CollectionForm.module.css'

export interface CollectionTexts {
  readonly name: string
  readonly description: string
}

interface CollectionFormProps {
  nameHint: string
  confirmText: string
  initial?: CollectionTexts
  /** False when it failed: the form stays, for another try. */
  onSave: (texts: CollectionTexts) => Promise<boolean>
  onClose: () => void
}

/** The name and the description of a collection. */
export function CollectionForm({ nameHint, confirmText, initial, onSave, onClose }: CollectionFormProps) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  // The initial texts are read on the first render only; a later change of them doesn't reach the
  // fields.
  const [name, setName] = useState(initial?.name ?? '')
  const [description, setDescription] = useState(initial?.description ?? '')
  const [isSaving, whileSaving] = useBusy()

  const save = async () => {
    // The Enter key can submit as well as the button, so a second submission is dropped while the
    // first is under way.
    if (isSaving) return
    if (!name.trim()) return showToast(sprintf('Please enter a name'))
    // A name of spaces alone has been refused above. The description may be empty and is passed on
    // as an empty string, not as undefined.
    if (await whileSaving(onSave({ name: name.trim(), description: description.trim() }))) onClose()
  }
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault()
        void save()
      }}
    >
      <WordCountTextField
        value={name}
        onChange={setName}
        hintText={nameHint}
        maxLines={1}
        showCounter={false}
        enterKeyHint="next"
        autoFocus
      />
      <WordCountTextField
        value={description}
        onChange={setDescription}
        hintText={sprintf('Enter description (optional)')}
        maxLines={1}
        showCounter={false}
        enterKeyHint="done"
      />
      <BottomSheetActions confirmText={confirmText} isBusy={isSaving} onCancel={onClose} />
    </form>
  )
}
