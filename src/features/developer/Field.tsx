import { TextField } from '#/ui/controls'
import styles from './Field.module.css'

interface FieldProps {
  caption: string
  hint?: string
  value: string
  onChange: (text: string) => void
  isEnabled?: boolean
  inputMode?: 'text' | 'numeric' | 'email'
}

/** A field for addresses and the like, with its caption below. */
export const Field = ({ caption, hint = '', value, onChange, isEnabled = true, inputMode }: FieldProps) => (
  <div>
    <TextField
      aria-label={caption}
      hintText={hint}
      value={value}
      onChange={onChange}
      disabled={!isEnabled}
      inputMode={inputMode}
      autoCapitalize="off"
      spellCheck={false}
    />
    <p className={styles.caption} aria-hidden>
      {caption}
    </p>
  </div>
)
