import { type ReactNode, useId } from 'react'
import { Icon } from '#/ui/icon'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './Section.module.css'

/** A rounded panel of rows, with or without a heading. */
export function Section({ title, children }: { title?: string; children: ReactNode }) {
  const id = useId()
  return (
    <section className={styles.section} aria-labelledby={title && id}>
      {title && (
        <h2 id={id} className={styles.title}>
          {title}
        </h2>
      )}
      <div className={styles.panel}>{children}</div>
    </section>
  )
}

/** A row that leads on: to another page or to a sheet of choices. */
export function LinkRow({ title, onClick }: { title: string; onClick: () => void }) {
  return (
    <button type="button" className={`${CommonStyle.pressable} ${styles.row}`} onClick={onClick}>
      {title}
      <Icon name="arrow_right" size={20} />
    </button>
  )
}

interface ChoiceRowProps {
  title: string
  isSelected: boolean
  isDisabled?: boolean
  onSelect: () => void
}

/** One of several choices; the one that holds is marked and can't be chosen again. */
export function ChoiceRow({ title, isSelected, isDisabled = false, onSelect }: ChoiceRowProps) {
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.row}`}
      aria-pressed={isSelected}
      disabled={isDisabled}
      onClick={() => isSelected || onSelect()}
    >
      {title}
      {isSelected && <Icon name="finish" size={20} />}
    </button>
  )
}
