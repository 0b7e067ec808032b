import { isChinese } from '../language/isChinese'
import type { PlacedSentence } from '../language/splitSentences'

/** With the signs that end it, and the quotation mark after them. */
const chineseSentence = /[^。！？]+[。！？]*[”’」』）]*/g

/**
 * Texts for learners often say each line in English and in Chinese. An English voice can't read that: it is the translation.
 * Nothing where the languages don't take turns from the first line to the last, since nobody knows what belongs together.
 */
export function pairLanguages(text: string, sentences: readonly PlacedSentence[]) {
  const lines = [...text.matchAll(/[^\n\r]+/g)]
    .map(({ 0: line, index }) => ({ line: line.trim(), index, end: index + line.length }))
    .filter(({ line }) => line)
  const isChineseFirst = isChinese(lines[0]?.line ?? '')
  const takeTurns = lines.every(({ line }, number) => isChinese(line) === (number % 2 === (isChineseFirst ? 0 : 1)))
  if (!takeTurns || lines.length % 2 > 0 || lines.length === 0) return undefined

  const pairs = lines.flatMap(({ line, index, end }, number) => {
    if (isChinese(line)) return []
    const own = sentences.filter((sentence) => sentence.index >= index && sentence.index < end)
    const chinese = lines[isChineseFirst ? number - 1 : number + 1]?.line ?? ''
    const pieces = chinese.match(chineseSentence) ?? []
    const isEach = pieces.length === own.length
    return own.map((sentence, at) => ({
      sentence,
      translation: isEach ? (pieces[at]?.trim() ?? '') : at === own.length - 1 ? chinese : '',
    }))
  })
  return { sentences: pairs.map(({ sentence }) => sentence), translations: pairs.map(({ translation }) => translation) }
}
