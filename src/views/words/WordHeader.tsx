import { useSprintf } from '#/i18n/react'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { pronounceForm } from '#/model/words/pronounceForm'
import styles from './WordHeader.module.css'
import { WordPhoneticView } from './WordPhoneticView'
import { WordToggleWidget } from './WordToggleWidget'

interface WordHeaderProps {
  /** As it was looked up: maybe a form of the entry's word, whose syllables aren't those of the form. */
  word: string
  entry: DictionaryEntry
  isAutoPlay?: boolean
}

/** A word, what kind of word it is, and how it sounds. `--word-color` and `--word-tags` give it the colours of its place. */
export function WordHeader({ word, entry, isAutoPlay }: WordHeaderProps) {
  const isEntry = word.toLowerCase() === entry.word.toLowerCase()
  const sprintf = useSprintf()
  // The dictionary's own marks are English.
  const tags = entry.displayTags().replace(/Top (\d+)/, (_, count) => sprintf('Top %s', count))
  return (
    <header className={styles.header}>
      <h1 className={styles.word} lang="en">
        <WordToggleWidget word={word} syllable={isEntry ? entry.syllable : null} />
      </h1>
      {tags && <p className={styles.tags}>{tags}</p>}
      <WordPhoneticView
        word={word}
        phonetic={isEntry ? entry.phonetic : pronounceForm(word, entry)}
        isAutoPlay={isAutoPlay}
      />
    </header>
  )
}
