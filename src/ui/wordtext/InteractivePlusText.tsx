import { type CSSProperties, type KeyboardEvent, memo } from 'react'
import { tokenize } from '#/base/text/tokenize'
import { lineDirection, useLongPress } from '#/ui/gesture'
import styles from './wordtext.module.css'

/** Gets the word, and its index among the tokens of the text, which serves as `selectedIndex`. */
type WordCallback = (word: string, index: number) => void

interface WordsProps {
  text: string
  /** The class names of words that look different, by the word in lower case. */
  highlightWords?: ReadonlyMap<string, string>
  /** The token that is marked. */
  selectedIndex?: number
}

interface InteractivePlusTextProps extends WordsProps {
  /** Without it taps reach what the text lies in. */
  onTap?: WordCallback
  onLongPress?: WordCallback
  /** The background of the word under the finger. */
  pressedColor?: string
  className?: string
}

/**
 * A text whose words can be tapped and pressed long. It has one listener and one tab stop, however long it is: the arrow
 * keys go from word to word.
 */
export function InteractivePlusText({
  onTap,
  onLongPress,
  pressedColor,
  className = '',
  ...words
}: InteractivePlusTextProps) {
  const tell = (target: EventTarget, callback: WordCallback | undefined) => {
    const index = Number((target as HTMLElement).dataset.index)
    const token = tokenize(words.text)[index]
    if (!token || !callback) return false
    callback(token.word, index)
    return true
  }
  const longPress = useLongPress((target) => tell(target, onLongPress))

  const handleKey = (event: KeyboardEvent) => {
    const isHandled =
      event.key === 'Enter' || event.key === ' '
        ? tell(event.target, onTap ?? onLongPress)
        : moveFocus(event.currentTarget, event.target, event.key)
    if (!isHandled) return
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <p
      className={`${styles.text} ${className}`}
      dir="auto"
      style={{ '--pressed': pressedColor } as CSSProperties}
      onClick={(event) => tell(event.target, onTap) && event.stopPropagation()}
      onKeyDown={handleKey}
      {...(onLongPress && longPress)}
    >
      <Words {...words} />
    </p>
  )
}

/** Draws again only for reasons of its own, not whenever the page around it does. */
const Words = memo(({ text, highlightWords, selectedIndex }: WordsProps) => {
  const tokens = tokenize(text)
  const firstWord = tokens.findIndex((token) => token.type === 'word')
  return tokens.map(({ start, word, type }, index) => {
    const highlight = highlightWords?.get(word.toLowerCase())
    const isSelected = index === selectedIndex || undefined
    if (type !== 'word' && !highlight && !isSelected) return word
    // Without a role, which a screen reader would say after every single word.
    return (
      <span
        key={start}
        className={highlight}
        aria-current={isSelected}
        data-index={type === 'word' ? index : undefined}
        tabIndex={type !== 'word' ? undefined : index === firstWord ? 0 : -1}
      >
        {word}
      </span>
    )
  })
})

function moveFocus(text: Element, word: EventTarget, key: string): boolean {
  if (key !== 'ArrowLeft' && key !== 'ArrowRight') return false
  const words = [...text.querySelectorAll<HTMLElement>('[data-index]')]
  const step = key === 'ArrowRight' ? lineDirection(text) : -lineDirection(text)
  words[words.indexOf(word as HTMLElement) + step]?.focus()
  return true
}
