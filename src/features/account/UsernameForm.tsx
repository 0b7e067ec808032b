import { type FormEvent, useState } from 'react'
import { useBusy } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TextField } from '#/ui/controls'
import { BottomSheetActions } from '#/ui/sheet'
import styles from './UsernameForm.module.css'

interface UsernameFormProps {
  present: string
  /** False when it failed: the form stays, for another try. */
  onSave: (name: string) => Promise<boolean>
  onClose: () => void
}

export function UsernameForm({ present, onSave, onClose }: UsernameFormProps) {
  const sprintf = useSprintf()
  const [text, setText] = useState(present)
  const [isSaving, whileSaving] = useBusy()
  const submit = async (event: FormEvent) => {
    event.preventDefault()
    const name = text.trim()
    if (isSaving) return
    if (!name || name === present || (await whileSaving(onSave(name)))) onClose()
  }
  return (
    <form className={styles.form} onSubmit={(event) => void submit(event)}>
      <TextField
        autoFocus
        maxLength={30}
        autoComplete="off"
        dir="auto"
        hintText={sprintf('Enter username')}
        value={text}
        onChange={setText}
      />
      <BottomSheetActions isBusy={isSaving} onCancel={onClose} />
    </form>
  )
}
