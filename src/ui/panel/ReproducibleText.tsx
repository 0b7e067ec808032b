import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './ReproducibleText.module.css'

interface ReproducibleTextProps {
  text: string
  /** Puts the text on the clipboard and says so. */
  onCopy: (text: string) => void
  className?: string
}

/** A text that is copied when it is tapped. */
export function ReproducibleText({ text, onCopy, className = '' }: ReproducibleTextProps) {
  const sprintf = useSprintf()
  return (
    <button
      type="button"
      aria-label={`${sprintf('Copy')} ${text}`}
      className={`${styles.text} ${CommonStyle.touchTarget} ${className}`}
      onClick={() => onCopy(text)}
    >
      <bdi>{text}</bdi>
    </button>
  )
}
