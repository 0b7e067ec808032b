import { countWords } from '#/base/text/countWords'
import styles from './input.module.css'

interface WordCountDisplayProps {
  text: string
  wordLimit?: number
  id?: string
}

/** How many words a text has, and how many it may have. */
export function WordCountDisplay({ text, wordLimit, id }: WordCountDisplayProps) {
  const count = countWords(text)
  return (
    <p id={id} className={styles.count} data-beyond={(wordLimit !== undefined && count > wordLimit) || undefined}>
      {wordLimit === undefined ? count : `${count}/${wordLimit}`}
    </p>
  )
}
