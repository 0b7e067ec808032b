import { type ComponentProps, type ReactNode, useId } from 'react'
import styles from './TextField.module.css'

interface TextFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'placeholder'> {
  value: string
  onChange: (text: string) => void
  /** Stands in the empty field, and names it for screen readers unless `aria-label` does. */
  hintText: string
  errorText?: string | null
  /** A small control or icon at the end of the field. */
  suffixIcon?: ReactNode
}

/** The outlined field of forms. `--input-border` gives its outline another colour, `className` belongs to the outside. */
export function TextField({
  value,
  onChange,
  hintText,
  errorText,
  suffixIcon,
  className = '',
  ...input
}: TextFieldProps) {
  const errorId = useId()
  return (
    <div className={`${styles.field} ${className}`}>
      <div className={styles.box}>
        <input
          dir={value === '' ? undefined : 'auto'} // an empty field follows the language of its hint
          aria-label={hintText}
          {...input}
          className={styles.input}
          value={value}
          placeholder={hintText}
          aria-invalid={Boolean(errorText)}
          aria-describedby={errorText ? errorId : undefined}
          onChange={(event) => onChange(event.target.value)}
        />
        {suffixIcon}
      </div>
      {errorText && (
        <p id={errorId} className={styles.error} role="alert">
          {errorText}
        </p>
      )}
    </div>
  )
}
