import type { ReactNode } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import { SelectionItem } from '#/ui/panel'
import styles from './intro.module.css'

interface IntroStepProps {
  title: string
  subtitle?: string
  /** `IntroCard`s. */
  children: ReactNode
}

/** A question and its answers. */
export const IntroStep = ({ title, subtitle, children }: IntroStepProps) => (
  <div className={`${styles.step} ${CommonStyle.softEdges}`}>
    <div className={styles.heading}>
      <h1>{title}</h1>
      {subtitle && <p>{subtitle}</p>}
    </div>
    {children}
  </div>
)

interface IntroCardProps {
  /** A short name before the texts. */
  code?: string
  title: string
  /** The language of the title, where it isn't the app's. */
  lang?: string
  description?: string
  isSelected: boolean
  onTap: () => void
}

export const IntroCard = ({ code, title, lang, description, isSelected, onTap }: IntroCardProps) => (
  <SelectionItem isSelected={isSelected} onTap={onTap}>
    <span className={styles.card}>
      {code && <span className={styles.code}>{code}</span>}
      <span>
        <b lang={lang}>{title}</b>
        {description && <small>{description}</small>}
      </span>
    </span>
  </SelectionItem>
)
