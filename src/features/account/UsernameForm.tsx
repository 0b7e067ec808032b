import { useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { Button, TextField } from '#/ui/style'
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
      <div className={styles.buttons}>
        <Button variant="outlined" onClick={() => onClose()}>
          {sprintf('Cancel')}
        </Button>
        <Button variant="positive" type="submit">
          {sprintf('Confirm')}
        </Button>
      </div>
    </form>
  )
}
