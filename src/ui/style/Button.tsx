import type { ComponentProps } from 'react'
import styles from './Button.module.css'
import CommonStyle from './common.module.css'

interface ButtonProps extends ComponentProps<'button'> {
  /**
   * "elevated" is the usual filled button. In dialogs and sheets "positive" or "destructive" decides, and "outlined"
   * calls off. "text" is the quiet one.
   */
  variant?: 'elevated' | 'positive' | 'destructive' | 'outlined' | 'text'
}

/** Sizes and corners other than the usual come with `className` or `style`. */
export function Button({ variant = 'elevated', className = '', ...button }: ButtonProps) {
  const classes = `${CommonStyle.pressable} ${styles.button} ${styles[variant]} ${className}`
  return <button type="button" className={classes} {...button} />
}
