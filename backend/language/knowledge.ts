import { type Entry, entries, forms, key, sentences } from './entries'
import type { Kind, Word } from './tagger'
import { formsOf } from './verbs'

const hasChinese = (text: string) => /\p{Script=Han}/u.test(text)
const explained = entries.filter(({ chinese }) => hasChinese(chinese))

const byWord = new Map<string, Entry>()
for (const entry of explained) if (!byWord.has(entry.word.toLowerCase())) byWord.set(entry.word.toLowerCase(), entry)
const baseWords = new Map<string, string>()
for (const { form, word } of forms) if (!baseWords.has(form)) baseWords.set(form, word.toLowerCase())
const ranks = new Map<string, number>()
for (const [rank, { word }] of entries.entries())
  if (!ranks.has(word.toLowerCase())) ranks.set(word.toLowerCase(), rank)

const withoutKind = (line: string) => line.replace(/^[a-z]+\.\s*(?:&\s*[a-z]+\.\s*)?/, '')

/** "Call it a day" has an entry of its own. So has "on the table", but that is seldom more than its words. */
const idioms = explained.flatMap(({ word, chinese }) =>
  /^[a-z]+(?: [a-z]+){2,}$/.test(word) && /^v\./.test(chinese)
    ? [[word, withoutKind(chinese.split('\n')[0] ?? '')] as const]
    : [],
)

/** English expressions of several words: those that the dictionary lists under one of these go before its entries. */
export const expressions = new Map(
  [...idioms, ...explained.flatMap(({ phrases }) => phrases)]
    .filter(([english, chinese]) => english.includes(' ') && hasChinese(chinese))
    .map((pair) => [pair[0].toLowerCase(), pair]),
)

/** "Mouse" for "mice". */
export const baseWordOf = (form: string): string | undefined => baseWords.get(form.toLowerCase())

/** "Went" and "gone" for "go", "mice" for "mouse": as far as the dictionary has them. */
export function inflect(word: string, to: 'past' | 'plural' | 'degrees'): string[] {
  const base = findWord(word)?.word.toLowerCase() ?? word
  const known = [...new Set(forms.flatMap((one) => (one.word.toLowerCase() === base ? one.form : [])))]
  const { past, done, doing } = formsOf(base)
  const isDegree = (form: string) => /(?:er|est|worse|worst|more|most|less|least)$/.test(form)
  if (to === 'past') return [...new Set([past, done])].filter((form) => known.includes(form) || form === base)
  if (to === 'degrees') return known.filter(isDegree)
  return known.filter((form) => !isDegree(form) && form !== past && form !== done && form !== doing)
}

/** The entry of a word in any of its forms, if it has Chinese. */
export function findWord(word: string): Entry | undefined {
  const form = word.toLowerCase()
  return byWord.get(form) ?? byWord.get(baseWords.get(form) ?? '')
}

/** An expression that the dictionary lists under one of its words. */
export function findPhrase(words: string): { readonly english: string; readonly chinese: string } | undefined {
  const asked = words.toLowerCase().replace(/^(?:to|an?|the) /, '')
  for (const text of [asked, asked.replace(/ to be$/, ''), asked.replace(/ (?:to|that|of)$/, '')]) {
    const [english, chinese] = expressions.get(text) ?? []
    if (english && chinese) return { english, chinese }
    const entry = text.includes(' ') && byWord.get(text)
    if (entry) return { english: entry.word, chinese: entry.chinese }
  }
  return undefined
}

const isUsual = (word: string, other: string) => (ranks.get(word) ?? ranks.size) < (ranks.get(other) ?? ranks.size)

/**
 * The word under which the dictionary explains this one. "Sleeping" and "baked" are found under their verbs, also when they
 * look like nouns and adjectives, but "wedding" isn't found under "wed".
 */
export function headwordOf({ normal, base, kind }: Word): string {
  const isInflected = /(?:ing|ed|s)$/.test(normal)
  const root = baseWords.get(normal) ?? (isInflected && byWord.has(base) ? base : undefined)
  if (!root || !byWord.has(normal)) return root ?? normal
  if (kind === 'VERB') return root
  return isInflected && isUsual(root, normal) ? root : normal
}

/** Whether the dictionary has it, with Chinese or without. */
export const isInDictionary = (word: string) => ranks.has(word.toLowerCase()) || baseWords.has(word.toLowerCase())

/** How many words are more frequent. */
export const rankOf = (word: string): number =>
  Math.min(...[word, baseWords.get(word) ?? word].map((form) => ranks.get(form) ?? ranks.size))

/** Not one of the first words that a learner meets. */
export const isRare = (word: string, firstWords = 1500): boolean => rankOf(word) > firstWords

/** "克莱（男子名）" is nothing that clay means in a sentence. */
const withoutNotes = (chinese: string) =>
  chinese.replace(/[^；，,;（]*（[^）]*名）/g, '').replace(/（[^）]*）|\([^)]*\)/g, '')
const abbreviations: Partial<Record<Kind, RegExp>> = {
  VERB: /^(?:v|vt|vi|aux)\./,
  NOUN: /^n\./,
  ADJ: /^(?:adj|a)\./,
  ADV: /^(?:adv|ad)\./,
}

/** The meanings in a line of an entry, each once. */
const meaningsIn = (line: string) => {
  const meanings = withoutNotes(withoutKind(line)).split(/[；，,;]/)
  return [...new Set(meanings.map((meaning) => meaning.trim()).filter(hasChinese))]
}

/** A few of the meanings of each kind: which one a word has in a sentence, only a reader knows. */
export const summarize = (word: string): string =>
  (findWord(word)?.chinese.split('\n').filter(hasChinese) ?? [])
    .map((line) => `${/^[a-z]+\./.exec(line)?.[0] ?? ''} ${meaningsIn(line).slice(0, 3).join('，')}`.trim())
    .join(' ')

/** What a word can mean in Chinese, as this kind of word if the dictionary has it so: a few of its meanings. */
export function meaningsOf(word: string, kind?: Kind): string[] {
  const lines = findWord(word)?.chinese.split('\n').filter(hasChinese) ?? []
  const ofKind = lines.filter((line) => kind && abbreviations[kind]?.test(line))
  return (ofKind.length > 0 ? ofKind : lines).flatMap((line) => meaningsIn(line).slice(0, 3))
}

const withoutEnding = (chinese: string) => chinese.replace(/(?<=.)[的地]$/, '')

/** How early the dictionary names this meaning, from 0 on: what comes late is seldom what somebody wants to say. */
function placeOf(chinese: string, zh: string): number | undefined {
  const places = zh.split('\n').map((line) => meaningsIn(line).map(withoutEnding).indexOf(withoutEnding(chinese)))
  const found = places.filter((place) => place >= 0)
  return found.length > 0 ? Math.min(...found) : undefined
}

/** Of rarer ones, hardly any is what somebody would say. */
const usualWords = 10_000

/** English for a Chinese word: words first, and of these the nearest and most frequent ones. */
function findTerms(chinese: string): string[] {
  const bare = withoutEnding(chinese)
  const placed = (english: string, zh: string) => {
    const place = zh.includes(bare) ? placeOf(chinese, zh) : undefined
    return place === undefined ? [] : [{ english, place }]
  }
  const words = explained.flatMap(({ word, chinese: zh }) =>
    rankOf(word.toLowerCase()) < usualWords ? placed(word, zh) : [],
  )
  const longer = [...expressions.values()].flatMap(([english, zh]) => placed(english, zh))
  return [...new Set([...words, ...longer].sort((one, other) => one.place - other.place).map(({ english }) => english))]
}

/** An English word for a Chinese one. */
export const findEnglish = (chinese: string): string | undefined => findTerms(chinese)[0]

/** All that helps to say something in English: words, expressions and sentences. */
export const findWaysToSay = (chinese: string) => ({
  words: findTerms(chinese).slice(0, 3),
  examples: sentences.filter(([, zh]) => zh.includes(chinese)).slice(0, 2),
})

const spacedWords = sentences.map((pair) => [` ${key(pair[0])} `, pair] as const)

/** A sentence of ours that uses the rarest of its words. */
export function findSimilar(sentence: string): readonly [english: string, chinese: string] | undefined {
  const own = ` ${key(sentence)} `
  const rare = own.split(' ').filter((word) => word.length > 3 && isRare(word))
  for (const word of rare.sort((one, other) => rankOf(other) - rankOf(one))) {
    const found = spacedWords.find(([english]) => english.includes(` ${word} `) && english !== own)
    if (found) return found[1]
  }
  return undefined
}
