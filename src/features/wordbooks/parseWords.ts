import { isEnglishWord, normalizeWordForMatch, removeForeignLetters, stripPunctuation } from '#/base/text/words'

/** What is left of a translation. */
const emptyBrackets = /\s*\([^\p{L}\p{N}()]*\)\s*/gu

/** What word lists have around a word: its number, how it sounds, and all from its part of speech on. */
const besides =
  /^\s*\d+\s*[.)、](?!\d)|\s(?:\/[^/]+\/|\[[^\]]+\])|\s(?:n|v|vt|vi|adj|adv|prep|conj|pron|num|int|art|aux)\.(?!\p{L}).*/gu

/** The words of a typed list, one a line, as they are written there. Of equal ones the first stays. */
export function parseWords(text: string): readonly string[] {
  const words = text
    .split('\n')
    .map((line) => removeForeignLetters(line.normalize('NFKC')).replace(besides, '').replace(emptyBrackets, ' '))
    .map(stripPunctuation)
    .filter(isEnglishWord)
  const seen = new Set<string>()
  return words.filter((word) => seen.size < seen.add(normalizeWordForMatch(word)).size)
}
