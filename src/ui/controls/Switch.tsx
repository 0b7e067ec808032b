import type { ComponentProps } from 'react'
import styles from './Switch.module.css'

interface SwitchProps extends Omit<ComponentProps<'input'>, 'type' | 'role' | 'checked' | 'onChange'> {
  checked: boolean
  onChange: (checked: boolean) => void
}

/** Needs a name: a `<label>` around it, or `aria-label`. */
export function Switch({ onChange, className = '', ...input }: SwitchProps) {
  return (
    <input
      {...input}
      type="checkbox"
      // biome-ignore lint/a11y/useAriaPropsForRole: a checkbox tells its state itself
      role="switch"
      className={`${styles.switch} ${className}`}
      onChange={(event) => onChange(event.target.checked)}
    />
  )
}
