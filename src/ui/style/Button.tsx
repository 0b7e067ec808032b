import type { ComponentProps } from 'react'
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
}

export function Button({ variant = 'elevated', begins = false, className = '', ...button }: ButtonProps) {
  const classes = `${CommonStyle.pressable} ${styles.button} ${styles[variant]} ${className}`
  return <button type="button" className={classes} data-begins={begins || undefined} {...button} />
}
