import type { ReactNode } from 'react'
import { Definition } from '#/views/words/Definition'
import styles from './WordRow.module.css'

interface WordRowProps {
  word: string
  /** What the dictionary says, in one line. Null keeps the line free for what isn't known yet. */
  description?: string | null
  /** Before the word: a button. */
  leading?: ReactNode
  /** Right after the word, such as its `WordStatusBadge`. */
  badge?: ReactNode
  /** At the end: buttons. */
  trailing?: ReactNode
  /** Whether it is chosen, in a list where a tap chooses. */
  isHighlighted?: boolean
  onTap: () => void
}

/** A word in the list of a word book. */
export function WordRow({ word, description, leading, badge, trailing, isHighlighted, onTap }: WordRowProps) {
  return (
    <div className={styles.row} data-highlighted={isHighlighted || undefined}>
      {leading}
      <button type="button" className={styles.text} aria-pressed={isHighlighted} onClick={onTap}>
        <span className={styles.line}>
          <bdi className={styles.word} lang="en">
            {word}
          </bdi>
          {badge}
        </span>
        {description ? <Definition text={description} /> : description === null && <span className={styles.unknown} />}
      </button>
      {trailing}
    </div>
  )
}
