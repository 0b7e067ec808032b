import { stripPunctuation } from '#/base/text/words'
import styles from './wordtext.module.css'

interface InteractiveWordTextProps {
  text: string
  /** Gets the word without its punctuation. */
  onTap: (word: string) => void
  /** Lists set it on every entry but the last. */
  showComma?: boolean
}

/** One word that can be tapped: a synonym, an inflected form. */
export function InteractiveWordText({ text, onTap, showComma = false }: InteractiveWordTextProps) {
  return (
    <span className={styles.entry}>
      <button type="button" onClick={() => onTap(stripPunctuation(text))}>
        {text}
      </button>
      {showComma && ','}
    </span>
  )
}
