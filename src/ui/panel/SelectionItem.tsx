import type { ReactNode } from 'react'
import { Mark } from '#/ui/controls'
import styles from './SelectionItem.module.css'

interface SelectionItemProps {
  isSelected: boolean
  onTap: () => void
  children: ReactNode
}

/** A card to choose, marked in its corner when it is chosen. */
export function SelectionItem({ isSelected, onTap, children }: SelectionItemProps) {
  return (
    <button type="button" aria-pressed={isSelected} className={styles.item} onClick={onTap}>
      {children}
      {isSelected && (
        <span className={styles.tag}>
          <Mark shape="check" size={15} />
        </span>
      )}
    </button>
  )
}
