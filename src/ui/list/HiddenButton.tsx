import type { ComponentProps } from 'react'
import styles from './HiddenButton.module.css'

/** For the keyboard and screen readers: does what fingers do by swiping and dragging. It shows while it has the focus. */
export function HiddenButton(button: ComponentProps<'button'>) {
  return <button type="button" className={styles.button} {...button} />
}
