import { isChinese } from '../language/isChinese'
import type { PlacedSentence } from '../language/splitSentences'

interface Pair {
  readonly sentence: PlacedSentence
  readonly translation: string
}

/** With the signs that end it, and the quotation mark after them. */
const chineseSentence = /[^。！？]+[。！？]*[”’」』）]*/g

/** Where the number of sentences differs, all of the Chinese belongs to the last English one. */
function pairEach(english: readonly PlacedSentence[], chinese: string): readonly Pair[] {
  const pieces = chinese.match(chineseSentence) ?? []
  const said = english.filter(({ sentence }) => /[a-z]/i.test(sentence)) // "02" above a part needs no translation
  const isEach = pieces.length === said.length
  return english.map((sentence) => ({
    sentence,
    translation: isEach ? (pieces[said.indexOf(sentence)]?.trim() ?? '') : sentence === english.at(-1) ? chinese : '',
  }))
}

/** Each line in one language and then in the other one. */
function pairLines(text: string, sentences: readonly PlacedSentence[]): readonly Pair[] | undefined {
  const lines = [...text.matchAll(/[^\n\r]+/g)]
    .map(({ 0: line, index }) => ({ line: line.trim(), index, end: index + line.length }))
    .filter(({ line }) => line)
  const isChineseFirst = isChinese(lines[0]?.line ?? '')
  const takeTurns = lines.every(({ line }, number) => isChinese(line) === (number % 2 === (isChineseFirst ? 0 : 1)))
  if (!takeTurns || lines.length % 2 > 0 || lines.length === 0) return undefined
  return lines.flatMap(({ line, index, end }, number) => {
    if (isChinese(line)) return []
    const own = sentences.filter((sentence) => sentence.index >= index && sentence.index < end)
    return pairEach(own, lines[isChineseFirst ? number - 1 : number + 1]?.line ?? '')
  })
}

/** What stands in both languages without a stop between them, as headings and words to learn do: "apple 苹果". */
function divideMixed(sentence: PlacedSentence): readonly PlacedSentence[] {
  const text = sentence.sentence
  const at = text.search(/[(（【]?\p{Script=Han}/u)
  const [english, chinese] = [text.slice(0, at).trim(), text.slice(at)]
  if (at < 0 || !/[a-z]/i.test(english) || /[a-z]/i.test(chinese)) return [sentence]
  return [
    { ...sentence, sentence: english },
    { sentence: chinese, index: sentence.index + at, isParagraph: false },
  ]
}

/** A translation has one or two signs for each word. */
function isTranslation(english: readonly PlacedSentence[], chinese: string): boolean {
  const words = english.flatMap(({ sentence }) => sentence.match(/[a-z]+/gi) ?? []).length
  const signs = chinese.match(/\p{Script=Han}/gu)?.length ?? 0
  return signs + 1 > words * 0.7 && signs < words * 3 + 4
}

/** "Hello, Tom. 你好，汤姆。", or some sentences in English and then the same ones in Chinese. */
function pairSentences(sentences: readonly PlacedSentence[]): readonly Pair[] | undefined {
  const turns: { english: PlacedSentence[]; chinese: string }[] = []
  for (const sentence of sentences.flatMap(divideMixed)) {
    const turn = turns.at(-1)
    if (isChinese(sentence.sentence)) {
      if (!turn) return undefined
      turn.chinese += sentence.sentence
    } else if (!turn || turn.chinese) turns.push({ english: [sentence], chinese: '' })
    else turn.english.push(sentence)
  }
  const translated = turns.filter(({ english, chinese }) => chinese && isTranslation(english, chinese))
  if (turns.length === 0 || translated.length < turns.length * 0.9) return undefined
  return turns.flatMap(({ english, chinese }) => pairEach(english, chinese))
}

/**
 * Texts for learners often say all in English and in Chinese. An English voice can't read that: it is the translation. Nothing
 * where the languages don't take turns from the beginning to the end, since nobody knows what belongs together.
 */
export function pairLanguages(text: string, sentences: readonly PlacedSentence[]) {
  const pairs = pairLines(text, sentences) ?? pairSentences(sentences)
  return (
    pairs && {
      sentences: pairs.map(({ sentence }) => sentence),
      translations: pairs.map(({ translation }) => translation),
    }
  )
}
