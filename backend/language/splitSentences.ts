import { cutSentences, withoutGiants } from './tagger'

export interface PlacedSentence {
  readonly sentence: string
  /** Where it begins in the text. */
  readonly index: number
  /** Whether a new paragraph begins with it. */
  readonly isParagraph: boolean
}

const isSpoken = /["”’]$/
/** What follows the words that somebody speaks belongs to them: "Why?" asks Mia. */
const speaks = /^(?:[a-z]|I (?:ask|say|said|think|thought|call|shout|answer|whisper|repl|cr)\w*\b)/

/** "2. Why was he late?" */
const isNumber = /^[A-Z]?\d{1,3}\.$/

/** "example.com" or "Node.js": who forgets the space after a sentence still begins the next one with a capital letter. */
const isWithinWord = (before: PlacedSentence, index: number, words: string) =>
  before.index + before.sentence.length === index && before.sentence.endsWith('.') && /^[a-z\d]/.test(words)

/** The sentences of a text, in its own words and signs. A line break ends a sentence, too. */
export function splitSentences(text: string): PlacedSentence[] {
  return [...text.matchAll(/[^\n\r]+/g)].flatMap(({ 0: line, index: start }) => {
    const sentences: PlacedSentence[] = []
    const readable = withoutGiants(line)
    let at = 0
    for (const piece of cutSentences(readable)) {
      const words = piece.trim()
      const index = readable.indexOf(words, at)
      if (!words || index < 0) continue
      at = index + words.length
      const last = sentences.at(-1)
      const isRest =
        last &&
        (isNumber.test(last.sentence) ||
          (isSpoken.test(last.sentence) && speaks.test(words)) ||
          isWithinWord(last, start + index, words))
      const from = isRest ? last.index - start : index
      if (isRest) sentences.pop()
      sentences.push({ sentence: line.slice(from, at), index: start + from, isParagraph: sentences.length === 0 })
    }
    return sentences
  })
}

/** The words of a sentence, each with the signs and the space after it: joined, they are the sentence. */
export const splitParts = (sentence: string): readonly string[] => sentence.match(/\S+\s*/g) ?? []
