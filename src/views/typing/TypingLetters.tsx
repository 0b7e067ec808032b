import { type CSSProperties, useLayoutEffect, useRef } from 'react'
import type { CharacterDisplayStyle } from '#/model/typing/TypingDisplaySettings'
import type { TypingHideStrategy } from '#/model/typing/TypingHideStrategy'
import type { InputHandleResult } from '#/model/typing/TypingInputHandler'
import styles from './TypingLetters.module.css'

interface TypingLettersProps {
  text: string
  input: InputHandleResult
  hideStrategy?: TypingHideStrategy
  isHintShown?: boolean
  displayStyle?: CharacterDisplayStyle
}

/** How a character looks: hidden ones leave their place free, "hinted" is a hidden one that the learner looks at. */
type Look = 'correct' | 'incorrect' | 'pending' | 'hidden' | 'hinted'

interface Run {
  readonly start: number
  text: string
  readonly look: Look
}

/** The word or sentence of an exercise, as far as it is typed. */
export function TypingLetters(letters: TypingLettersProps) {
  const { text, input, displayStyle = 'cursor' } = letters
  const looks = text.split('').map((character, at) => getLook(character, at, letters))
  const isSentence = text.includes(' ')
  const runs: Run[] = []
  looks.forEach((look, start) => {
    // Mistakes show what was typed; the other styles keep the word as it should be.
    const isTyped = look === 'incorrect' && displayStyle === 'cursor'
    const character = (isTyped ? input.displayText : text).charAt(start)
    // What looks the same is drawn together, except for the letters of a word that are hidden one by one.
    const isJoined = displayStyle === 'cursor' && look === looks[start - 1] && (isSentence || look !== 'hidden')
    const last = runs.at(-1)
    if (last && isJoined) last.text += character
    else runs.push({ start, text: character, look })
  })
  const longestWord = Math.max(...text.split(/\s+/).map((word) => word.length))
  const place = useRef<HTMLSpanElement>(null)
  const caret = displayStyle === 'cursor' && <span ref={place} className={styles.caret} />
  const isBegun = input.displayText !== ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: a long sentence moves on with the learner
  useLayoutEffect(() => {
    if (isBegun) place.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }, [input.displayText])

  return (
    <p
      role="img"
      aria-label={text.replaceAll(/./gs, (character, at) => (looks[at] === 'hidden' ? '_' : character))}
      dir="ltr"
      lang="en"
      translate="no"
      className={styles.letters}
      style={{ '--size': `${getFontSize(text.length) / 16}rem`, '--longest-word': longestWord } as CSSProperties}
      data-style={displayStyle}
      data-sentence={isSentence || undefined}
    >
      {runs.map(({ start, text, look }) => (
        <span key={start} data-look={look} data-letter={/[a-z]/i.test(text) || undefined}>
          {start === input.displayText.length && caret}
          {look === 'hidden' && displayStyle !== 'cursor' ? '_' : text}
        </span>
      ))}
      {input.displayText.length === text.length && caret}
    </p>
  )
}

function getLook(character: string, at: number, { text, input, hideStrategy, isHintShown }: TypingLettersProps): Look {
  const status = input.characterStatuses[at] ?? 'pending'
  if (status !== 'pending' || !hideStrategy?.shouldHideCharacter(character, at, text)) return status
  return isHintShown ? 'hinted' : 'hidden'
}

/** In pixels at the phone's normal text size: long texts are smaller. */
function getFontSize(length: number): number {
  if (length <= 10) return 42
  if (length <= 40) return 42 - 0.4 * (length - 10)
  return length <= 65 ? 32 - 0.3 * (length - 40) : 22
}
