import { useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { TextField } from '#/ui/controls'
import { BottomSheetActions } from '#/ui/sheet'
import styles from './UsernameForm.module.css'

interface UsernameFormProps {
  present: string
  /** With the name as the learner has written it, or without one. */
  onClose: (name?: string) => void
}

export function UsernameForm({ present, onClose }: UsernameFormProps) {
  const sprintf = useSprintf()
  const [name, setName] = useState(present)
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault()
        onClose(name.trim())
      }}
    >
      <TextField
        autoFocus
        maxLength={30}
        autoComplete="off"
        dir="auto"
        hintText={sprintf('Enter username')}
        value={name}
        onChange={setName}
      />
      <BottomSheetActions onCancel={() => onClose()} />
    </form>
  )
}
