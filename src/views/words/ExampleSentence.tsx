import { useMemo } from 'react'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { InteractivePlusText } from '#/ui/wordtext'
import styles from './ExampleSentence.module.css'

interface ExampleSentenceProps {
  entry: DictionaryEntry
  sentence: WordSentenceEntry
  /** False where the translation would give the word away. */
  isTranslated?: boolean
  onTap?: (word: string) => void
  onLongPress?: (word: string) => void
}

/** A sentence in which the word stands out, with what is known of it. */
export function ExampleSentence({ entry, sentence, isTranslated = true, onTap, onLongPress }: ExampleSentenceProps) {
  const { highlightWords } = entry
  const bold = useMemo(
    () => new Map(highlightWords.map((form) => [form.toLowerCase(), styles.highlight ?? ''])),
    [highlightWords],
  )
  const { s, t, q } = sentence
  return (
    <>
      <InteractivePlusText
        text={s ?? ''}
        highlightWords={bold}
        onTap={onTap}
        onLongPress={onLongPress}
        className={styles.text}
      />
      {isTranslated && t?.trim() && (
        <p dir="auto" className={styles.translation}>
          {t}
        </p>
      )}
      {q?.trim() && (
        <p dir="auto" className={styles.note}>
          {q}
        </p>
      )}
    </>
  )
}
