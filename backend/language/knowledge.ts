import nlp from 'compromise'
import { type Entry, entries, frequent, key, sentences } from './entries'

const byWord = new Map(entries.filter(({ zh }) => zh).map((entry) => [entry.word.toLowerCase(), entry]))
const ranks = new Map(frequent.map(({ word }, rank) => [word.toLowerCase(), rank]))
const expressions = new Map(
  entries
    .flatMap(({ word, zh = '', phrases = [] }) => [...phrases, [word, zh] as const])
    .filter(([english]) => english.includes(' '))
    .map(([english, chinese]) => [english.toLowerCase(), chinese]),
)

const baseOf = (word: string): string => nlp(word).compute('root').text('root')

export const findWord = (word: string): Entry | undefined => byWord.get(word.toLowerCase()) ?? byWord.get(baseOf(word))

/** How many words are more frequent. */
export const rankOf = (word: string): number =>
  Math.min(...[word, baseOf(word)].map((form) => ranks.get(form) ?? ranks.size))

/** Not one of the first words that a learner meets. */
export const isRare = (word: string, firstWords = 1500): boolean => rankOf(word) > firstWords

const withoutNotes = (chinese: string) => chinese.replace(/（[^）]*）/g, '')

/** The Chinese of a word as this kind of word ("v", "n"): the first meaning of its line. */
export function chineseOf(word: string, kind?: string): string | undefined {
  const lines = findWord(word)?.zh?.split('\n')
  const line = lines?.find((one) => kind && one.startsWith(`${kind}.`)) ?? lines?.[0]
  return (
    line &&
    withoutNotes(line.replace(/^\w+\.\s*/, ''))
      .split(/[；，,;]/)[0]
      ?.trim()
  )
}

const means = (chinese: string, zh = '') =>
  withoutNotes(zh.replace(/(^|\n)\w+\.\s*/g, '$1'))
    .split(/[；，;\n]/)
    .some((meaning) => meaning.trim() === chinese)

/** An English word for a Chinese one, the most frequent that there is. */
export const findEnglish = (chinese: string): string | undefined => entries.find(({ zh }) => means(chinese, zh))?.word

/** All that helps to say something in English: words and expressions, the most frequent first, and sentences. */
export function findWaysToSay(chinese: string) {
  const words = entries.filter(({ zh }) => means(chinese, zh)).map(({ word }) => word)
  const longer = [...expressions].filter(([, zh]) => means(chinese, zh)).map(([english]) => english)
  return {
    words: [...new Set([...words, ...longer])].slice(0, 3),
    examples: sentences.filter(([, zh]) => zh.includes(chinese)).slice(0, 2),
  }
}

/** A sentence of ours that uses the same uncommon words. */
export function findSimilar(sentence: string): readonly [english: string, chinese: string] | undefined {
  const wanted = key(sentence)
    .split(' ')
    .filter((word) => word.length > 3 && isRare(word))
  let best: readonly [string, string] | undefined
  let most = 0
  for (const pair of sentences) {
    const words = key(pair[0]).split(' ')
    const shared = wanted.filter((word) => words.includes(word)).length
    if (shared > most && key(pair[0]) !== key(sentence)) [best, most] = [pair, shared]
  }
  return best
}

interface Term {
  readonly normal: string
  readonly root?: string
  readonly tags: readonly string[]
  readonly text: string
}

/** The words of a sentence, each with its kind and its base form. */
export const termsOf = (sentence: string): readonly Term[] =>
  nlp(sentence)
    .compute('root')
    .json({ terms: { root: true, normal: true } as object })
    .flatMap(({ terms }: { terms: Term[] }) => terms)

const longestExpression = 5

/** The longest known expression at this place of a sentence: "be late for" in "She was late for school". */
export function findExpression(terms: readonly Term[], start: number) {
  for (let length = Math.min(longestExpression, terms.length - start); length > 1; length--) {
    const part = terms.slice(start, start + length)
    const asWritten = part.map(({ normal }) => normal).join(' ')
    const inBaseForms = part.map(({ normal, root }) => root || normal).join(' ')
    const english = [asWritten, inBaseForms].find((text) => expressions.has(text))
    // "A little bird" is small; with "a little water" the noun would be understood all the same.
    if (english === 'a little' && terms[start + length]?.tags.includes('Noun')) return undefined
    if (english)
      return { english, length, chinese: withoutNotes(expressions.get(english) ?? '').replace(/^\w+\.\s*/, '') }
  }
  return undefined
}
