import { isEnglishWord, normalizeWordForMatch, stripPunctuation } from '#/base/text/words'

/** Letters of other scripts: many lists have translations beside the words. */
const foreignLetters = /(?!\p{Script=Latin})\p{L}/gu

/** The words of a typed list, one a line, as they are written there. Of equal ones the first stays. */
export function parseWords(text: string): readonly string[] {
  const words = text
    .split('\n')
    .map((line) => stripPunctuation(line.replace(foreignLetters, '')))
    .filter(isEnglishWord)
  const seen = new Set<string>()
  return words.filter((word) => seen.size < seen.add(normalizeWordForMatch(word)).size)
}
