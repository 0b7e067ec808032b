import type { ReactNode } from 'react'
import { Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './OptionsList.module.css'

export interface GeneralOption<Value> {
  readonly value: Value
  readonly title: string
  /** Left out where it says the same as the title. */
  readonly subtitle?: string
  /** 20 pixels wide, in the colour of the text. */
  readonly icon?: ReactNode
}

interface OptionsListProps<Value> {
  options: readonly GeneralOption<Value>[]
  selected?: Value
  onSelect: (value: Value) => void
}

/** Options to choose one from; the one that holds now is marked. */
export function OptionsList<Value>({ options, selected, onSelect }: OptionsListProps<Value>) {
  return (
    <ul className={styles.list}>
      {options.map(({ value, title, subtitle, icon }) => (
        <li key={`${title} ${value}`}>
          <button
            type="button"
            className={`${CommonStyle.pressable} ${styles.option}`}
            aria-current={value === selected}
            onClick={() => onSelect(value)}
          >
            {icon}
            <span className={styles.text}>
              {title}
              {subtitle && subtitle !== title && <span className={styles.subtitle}>{subtitle}</span>}
            </span>
            {value === selected && <Mark shape="check" />}
          </button>
        </li>
      ))}
    </ul>
  )
}
