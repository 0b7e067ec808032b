/*
 * Puts a title and a switch in one row; the generated id ties them, so a tap on the title also
 * reaches the switch.
 */
import { useId } from 'react'
import { Switch } from '#/ui/controls'
import styles from './SwitchOption.module.css'

interface SwitchOptionProps {
  title: string
  value: boolean
  onChange: (value: boolean) => void
}

export function SwitchOption({ title, value, onChange }: SwitchOptionProps) {
  const id = useId()
  return (
    <label className={styles.row} htmlFor={id}>
      <span className={styles.title}>{title}</span>
      <Switch id={id} checked={value} onChange={onChange} />
    </label>
  )
}
