import { type KeyboardEvent, memo } from 'react'
import { isEnglishWord, normalizeWordForMatch } from '#/base/text/words'
import type { ArticleSentence, SentencePart } from '#/model/articles/ArticleSentence'
import styles from './InteractiveSentence.module.css'

interface InteractiveSentenceProps {
  sentence: ArticleSentence
  /** Without words that can be touched. */
  isPlain?: boolean
  /** The learner's, as `normalizeWordForMatch` writes them. */
  collectedWords: ReadonlySet<string>
  /** The word that is looked up. */
  selectedIndex?: number
  /** The last word that was heard; -1 before the first. */
  progressIndex: number
}

/** Without times, a sentence is heard as a whole. */
const partsOf = ({ parts, sentence }: ArticleSentence): readonly Pick<SentencePart, 'part'>[] =>
  parts?.length ? parts : [{ part: sentence }]

/**
 * A sentence whose words turn green as they are heard. What a finger does with them is up to the page, which finds them by
 * their marks. Behind one tab stop, the arrow keys go from word to word.
 */
export const InteractiveSentence = memo(
  ({ sentence, isPlain, collectedWords, selectedIndex, progressIndex }: InteractiveSentenceProps) => {
    const parts = partsOf(sentence)
    if (isPlain)
      return (
        <p className={styles.sentence} lang="en" dir="ltr">
          {parts.map(({ part }) => part).join('')}
        </p>
      )
    const first = parts.findIndex(({ part }) => isEnglishWord(part))
    return (
      <p className={styles.sentence} lang="en" dir="ltr" onKeyDown={moveFocus}>
        {parts.map(({ part }, index) => {
          const isWord = isEnglishWord(part)
          const isCollected = collectedWords.size > 0 && collectedWords.has(normalizeWordForMatch(part))
          const isSelected = index === selectedIndex
          return (
            <span
              // biome-ignore lint/suspicious/noArrayIndexKey: each word has its place
              key={index}
              data-part={isWord ? index : undefined}
              data-heard={index <= progressIndex || undefined}
              tabIndex={isWord ? (index === first ? 0 : -1) : undefined}
            >
              {isCollected || isSelected ? (
                <MarkedWord text={part} isCollected={isCollected} isSelected={isSelected} />
              ) : (
                part
              )}
            </span>
          )
        })}
      </p>
    )
  },
)

/** A word with the marks that stand around it. */
const wordIn = /[A-Za-z0-9]+(?:['’-][A-Za-z0-9]+)*/g

interface MarkedWordProps {
  text: string
  isCollected: boolean
  isSelected: boolean
}

/** Only the word itself is marked, not its brackets and commas. */
function MarkedWord({ text, isCollected, isSelected }: MarkedWordProps) {
  const words = [...text.matchAll(wordIn)]
  const gaps = text.split(wordIn)
  return gaps.map((gap, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: each has its place
    <span key={index}>
      {gap}
      {words[index] && (
        <span data-collected={isCollected || undefined} data-selected={isSelected || undefined}>
          {words[index][0]}
        </span>
      )}
    </span>
  ))
}

function moveFocus(event: KeyboardEvent) {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
  if (!step) return
  const words = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-part]')]
  words[words.indexOf(event.target as HTMLElement) + step]?.focus()
  event.preventDefault()
}
