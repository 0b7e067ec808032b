import type { ReactNode } from 'react'
import type { OptionTable } from '#/model/reading/readingSettings'
import { Slider } from '#/ui/controls'
import styles from './OptionSection.module.css'

/** Several settings of a sheet, which may have a heading. */
export const Section = ({ title, children }: { title?: string; children: ReactNode }) => (
  <section className={styles.section}>
    {title && <h3 className={styles.heading}>{title}</h3>}
    {children}
  </section>
)

interface OptionSectionProps {
  title: string
  table: OptionTable
  value: string
  onChange: (value: string) => void
  /** Names only the first, the middle and the last stop. */
  isSimplified?: boolean
}

/** A slider with a stop for each choice. */
export function OptionSection({ title, table, value, onChange, isSimplified = false }: OptionSectionProps) {
  const { options, label } = table
  const last = options.length - 1
  const named = isSimplified ? [0, Math.floor(options.length / 2), last] : [...options.keys()]
  return (
    <section className={styles.section}>
      <div className={styles.head}>
        <h3>{title}</h3>
        <bdi className={styles.value}>{label(value)}</bdi>
      </div>
      <Slider
        label={title}
        valueText={label(value)}
        value={options.indexOf(value)}
        max={last}
        divisions={last}
        onChange={(stop) => onChange(options[Math.round(stop)] ?? value)}
      />
      <div className={styles.labels} aria-hidden="true">
        {named.map((stop) => (
          <bdi key={stop}>{label(options[stop] ?? '')}</bdi>
        ))}
      </div>
    </section>
  )
}
