import { isEnglishWord, normalizeWordForMatch, stripPunctuation } from '#/base/text/words'

/** Letters of other scripts: many lists have translations beside the words. */
const foreignLetters = /(?!\p{Script=Latin})\p{L}/gu

/** What is left of a translation. */
const emptyBrackets = /\s*\([^\p{L}\p{N}()]*\)\s*/gu

/** The words of a typed list, one a line, as they are written there. Of equal ones the first stays. */
export function parseWords(text: string): readonly string[] {
  const words = text
    .split('\n')
    .map((line) => stripPunctuation(line.normalize('NFKC').replace(foreignLetters, '').replace(emptyBrackets, ' ')))
    .filter(isEnglishWord)
  const seen = new Set<string>()
  return words.filter((word) => seen.size < seen.add(normalizeWordForMatch(word)).size)
}
