export type CharacterStatus = 'correct' | 'incorrect' | 'pending'

/** What the judge makes of a typed text. A position means the same character in the target, the text and the statuses. */
export interface InputHandleResult {
  /** The target as far as it is typed, with the wrong letters as the learner typed them. */
  readonly displayText: string
  readonly characterStatuses: readonly CharacterStatus[]
  /** Every letter of the target is there, and none is wrong. */
  readonly isComplete: boolean
  readonly acceptedLetters: number
  /** A finished word holds a wrong letter: nothing goes on before it is mended. */
  readonly hasWordError: boolean
  /** The latest key tried to go beyond a mistake. */
  readonly isRejected: boolean
}

/** Where a word begins. */
export const nothingTyped: InputHandleResult = {
  displayText: '',
  characterStatuses: [],
  isComplete: false,
  acceptedLetters: 0,
  hasWordError: false,
  isRejected: false,
}

const isLetter = (character: string) => /^[a-z]$/i.test(character)
const isWhitespace = (character: string) => /\s/.test(character)
const isSame = (one: string | undefined, other: string | undefined) => one?.toLowerCase() === other?.toLowerCase()

/**
 * The judge of every typing exercise. Only the letters from A to Z are typed; all else in the target appears by itself
 * once the letters before it are right.
 */
export const TypingInputHandler = {
  extractLetters: (text: string): string => text.replaceAll(/[^a-z]/gi, ''),

  /** Judges the text that the learner has made out of the one that was shown before. */
  handleInput(userInput: string, previousInput: string, target: string): InputHandleResult {
    const letters = TypingInputHandler.extractLetters(target)
    const typed = TypingInputHandler.extractLetters(userInput).slice(0, letters.length)
    const isDeleting = userInput.length < previousInput.length

    const firstMistake = [...typed].findIndex((letter, at) => !isSame(letter, letters[at]))
    const blockingEnd =
      firstMistake < 0
        ? undefined
        : wordEndLetterCounts(target).find((end) => end > firstMistake && end <= typed.length)
    const acceptedLetters = blockingEnd ?? typed.length
    const template = buildDisplayText(target, acceptedLetters, {
      extendToNextLetter: !isDeleting && blockingEnd === undefined,
      keepTrailingPunctuation: !isDeleting && blockingEnd !== undefined,
    })

    let displayText = ''
    const characterStatuses: CharacterStatus[] = []
    let at = 0
    for (const character of template.split('')) {
      const letter = isLetter(character) ? typed.charAt(at++) : character
      const isCorrect = isSame(letter, character)
      displayText += isCorrect ? character : letter
      characterStatuses.push(isCorrect ? 'correct' : 'incorrect')
    }

    const isAtEnd = acceptedLetters === letters.length
    const hasMistake = characterStatuses.includes('incorrect')
    const isStopped = blockingEnd !== undefined || (isAtEnd && hasMistake)
    return {
      displayText,
      characterStatuses,
      isComplete: isAtEnd && !hasMistake,
      acceptedLetters,
      hasWordError: blockingEnd !== undefined,
      isRejected: isStopped && !isDeleting && getRest(userInput, acceptedLetters) !== '',
    }
  },
}

/** After how many letters the words of a target end, without the last one. */
function wordEndLetterCounts(target: string): number[] {
  let count = 0
  const ends = target.split(/\s+/).map((word) => {
    count += TypingInputHandler.extractLetters(word).length
    return count
  })
  return ends.filter((end) => end > 0 && end < count)
}

interface DisplayOptions {
  /** Shows what stands between the last letter and the next one. */
  extendToNextLetter: boolean
  /** Shows what belongs to the last word. */
  keepTrailingPunctuation: boolean
}

/** The part of the target that so many typed letters uncover. */
function buildDisplayText(target: string, letterCount: number, show: DisplayOptions): string {
  if (letterCount < 1) return ''
  let end = 0
  for (let letters = 0; end < target.length; end++) {
    const character = target.charAt(end)
    if (isLetter(character)) {
      if (letters++ === letterCount) break
    } else if (letters === letterCount && !show.extendToNextLetter) {
      if (!show.keepTrailingPunctuation || isWhitespace(character)) break
    }
  }
  return target.slice(0, end)
}

/** What a text holds behind so many letters. */
const getRest = (text: string, letterCount: number) =>
  text.replace(new RegExp(`^(?:[^a-z]*[a-z]){${letterCount}}`, 'i'), '')
