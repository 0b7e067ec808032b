import nlp from 'compromise'

export interface PlacedSentence {
  readonly sentence: string
  /** Where it begins in the text. */
  readonly index: number
  /** Whether a new paragraph begins with it. */
  readonly isParagraph: boolean
}

/** The sentences of a text, in its own words and signs. A line break ends a sentence, too. */
export function splitSentences(text: string): PlacedSentence[] {
  return [...text.matchAll(/[^\n\r]+/g)].flatMap(({ 0: line, index: start }) => {
    const pieces: string[] = nlp.tokenize(line).sentences().out('array')
    let at = 0
    return pieces.flatMap((piece, number) => {
      const sentence = piece.trim()
      const index = line.indexOf(sentence, at)
      if (!sentence || index < 0) return []
      at = index + sentence.length
      return { sentence, index: start + index, isParagraph: number === 0 }
    })
  })
}

/** The words of a sentence, each with the signs and the space after it: joined, they are the sentence. */
export const splitParts = (sentence: string): readonly string[] => sentence.match(/\S+\s*/g) ?? []
