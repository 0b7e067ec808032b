import type { ComponentProps } from 'react'
import { Spinner } from '#/ui/loading/Spinner'
import styles from './Button.module.css'
import CommonStyle from './common.module.css'

interface ButtonProps extends ComponentProps<'button'> {
  /**
   * "elevated" is the usual filled button. In dialogs and sheets "positive" or "destructive" decides, and "outlined"
   * calls off. "text" is the quiet one.
   */
  variant?: 'elevated' | 'positive' | 'destructive' | 'outlined' | 'text'
  /** A pill begins something: "Start", "Learn more". The usual shape confirms: "Save", "Done". */
  begins?: boolean
  /** While what it has begun goes on: a spinner takes the place of its words, and it can't be pressed again. */
  isBusy?: boolean
}

export function Button({
  variant = 'elevated',
  begins = false,
  isBusy = false,
  className = '',
  children,
  ...button
}: ButtonProps) {
  const classes = `${CommonStyle.pressable} ${styles.button} ${styles[variant]} ${className}`
  return (
    <button
      type="button"
      className={classes}
      data-begins={begins || undefined}
      aria-busy={isBusy || undefined}
      {...button}
      disabled={button.disabled || isBusy}
    >
      {children}
      {isBusy && (
        <span className={styles.work}>
          <Spinner />
        </span>
      )}
    </button>
  )
}
