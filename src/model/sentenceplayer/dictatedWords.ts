/** Takes off what stands around a word, as in a list of words. "Café" keeps its last letter. */
const normalizeDictatedWord = (text: string) =>
  text.replaceAll(/^[^\p{Script=Latin}0-9]+|[^\p{Script=Latin}0-9]+$/gu, '').toLowerCase()

/** A part of a sentence between two spaces. */
interface DictatedWord {
  readonly text: string
  /** Empty for a dash and the like. */
  readonly word: string
  readonly isMistaken: boolean
}

/** The parts of a sentence, and in which of them letters were wrong. */
export function listDictatedWords(sentence: string, mistakePositions: ReadonlySet<number>): readonly DictatedWord[] {
  if (!sentence) return []
  let start = 0
  return sentence.split(' ').map((text) => {
    const end = start + text.length
    const isMistaken = [...mistakePositions].some((position) => position >= start && position < end)
    start = end + 1
    return { text, word: normalizeDictatedWord(text), isMistaken }
  })
}
