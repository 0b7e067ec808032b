import { type FormEvent, useState } from 'react'
import { useBusy } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordCountTextField } from '#/ui/controls'
import { BottomSheetActions } from '#/ui/sheet'
import styles from './CategoryForm.module.css'

const longestName = 50

interface CategoryFormProps {
  present?: string
  /** False when it failed: the form stays, for another try. */
  onSave: (name: string) => Promise<boolean>
  onClose: () => void
}

/** The name of a group. */
export function CategoryForm({ present = '', onSave, onClose }: CategoryFormProps) {
  const sprintf = useSprintf()
  const [name, setName] = useState(present)
  const [isSaving, whileSaving] = useBusy()
  const canSubmit = !isSaving && name.trim() !== '' && name.trim() !== present

  const submit = async (event: FormEvent) => {
    event.preventDefault()
    if (canSubmit && (await whileSaving(onSave(name.trim())))) onClose()
  }
  return (
    <form className={styles.form} onSubmit={(event) => void submit(event)}>
      <WordCountTextField
        value={name}
        onChange={setName}
        hintText={sprintf('Enter group name')}
        wordLimit={longestName}
        maxLines={1}
        enterKeyHint="done"
        autoFocus
      />
      <BottomSheetActions confirmText={sprintf('Done')} isEnabled={canSubmit} isBusy={isSaving} onCancel={onClose} />
    </form>
  )
}
