import { firstExamWords } from '../catalogue/books.ts'
import { frequency } from './frequencies.ts'
import { type HandWritten, handWritten } from './handWritten.ts'
import { findHeadwords, type Headword } from './headwords.ts'
import { isShared, meaningOf } from './meaning.ts'
import { pronunciationsOf } from './pronunciation.ts'
import { findSyllables } from './syllables.ts'
import { unfit } from './unfit.ts'
import { type Sense, sensesOf } from './wordnet.ts'

export interface Entry extends Headword {
  /** Whether it is among the few thousand words that come with the app. */
  isStarter: boolean
  english: string
  phonetic?: [british: string, american: string]
  syllables?: string
  tags: string[]
  synonyms: string[]
  antonyms: string[]
  phrases: [english: string, chinese: string][]
  /** The Chinese is missing where the sentence comes from open data. */
  examples: [english: string, chinese?: string][]
}

/** At most two senses for each of three parts of speech. */
function englishFrom(senses: readonly Sense[]) {
  const [first] = senses
  const used = senses.filter((sense) => sense === first || sense.uses > 0 || first?.uses === 0)
  const parts = [...new Set(used.map((sense) => sense.partOfSpeech))].slice(0, 3)
  return parts
    .flatMap((part) => used.filter((sense) => sense.partOfSpeech === part).slice(0, 2))
    .map((sense) => `${sense.partOfSpeech}. ${sense.definition}`)
    .join('\n')
}

/** Whole sentences from WordNet that use the word in any of its forms. */
function examplesFrom({ word, forms }: Headword, senses: readonly Sense[]): [string][] {
  const names = new Set([word, ...forms.map(([form]) => form)])
  const isUsedIn = (sentence: string) => {
    const text = sentence.toLowerCase()
    return text.includes(`${word} `) || text.split(/[^a-z']+/).some((part) => names.has(part))
  }
  return senses
    .flatMap((sense) => sense.examples)
    .filter((text) => /^[A-Z]/.test(text) && text.length < 90 && text.split(' ').length > 3)
    .filter((text) => isUsedIn(text) && !text.split(/[^A-Za-z']+/).some((part) => part.length > 1 && unfit.test(part)))
    .slice(0, 4)
    .map((text) => [/[.!?]$/.test(text) ? text : `${text}.`])
}

/** The senses that a learner meets: a bird is rarely a woman, and a cat hardly ever a guy. */
function mainSenses(senses: readonly Sense[]) {
  const uses = senses.reduce((sum, sense) => sum + sense.uses, 0)
  return senses.filter((sense, at) => at === 0 || (uses > 0 && sense.uses >= uses / 5))
}

/** A learner gains nothing from "lam" for run, nor from "runner" for smuggler. */
const isCommonFor = (synonym: string, sense: Sense) =>
  isCommon(synonym) && sensesOf(synonym)[0]?.definition === sense.definition
/** "Murphy" is a potato, too, and "I" is one. */
const isName = (word: string) => /^[A-Z]/.test(handWritten.get(word)?.word ?? '')
const isCommon = (word: string) => word.length > 1 && frequency(word) > 200 && !unfit.test(word) && !isName(word)

const tagsFor = (rank: number) => {
  const top = [1000, 3000, 5000].find((limit) => rank < limit)
  return top ? [`Top ${top}`] : []
}

function makeEntry(
  headword: Headword,
  rank: number,
  definitions: ReadonlyMap<string, string>,
  syllables: ReadonlyMap<string, string>,
): Entry {
  const { word } = headword
  const own: HandWritten | undefined = handWritten.get(word)
  const all = sensesOf(word)
  // A bikini, not the island of Bikini; where somebody has written what "med" is, no MEd
  const meant = own ? headword.name : all[0]?.name
  const senses = all.filter((sense) => sense.name === meant)
  const main = mainSenses(senses.filter((sense) => sense.name === headword.name))
  const synonyms = main.flatMap((sense) => sense.synonyms.filter((synonym) => isCommonFor(synonym, sense)))
  const meaning = synonyms.length ? meaningOf(headword.chinese) : undefined
  // "Disk" is a synonym of "saucer", but 磁盘 means something else than 茶碟.
  const close = synonyms.filter((synonym) => meaning && isShared(meaning, meaningOf(definitions.get(synonym) ?? '')))
  return {
    ...headword,
    isStarter: !!own?.isBasic || firstExamWords.has(headword.name),
    english: own?.en ?? englishFrom(senses),
    phonetic: pronunciationsOf(headword.name),
    syllables: syllables.get(word),
    tags: tagsFor(rank),
    synonyms: own?.synonyms ?? [...new Set(close)].slice(0, 6),
    antonyms: own?.antonyms ?? [...new Set(main.flatMap((sense) => sense.antonyms.filter(isCommon)))].slice(0, 4),
    phrases: own?.phrases ?? [],
    examples: own?.en ? (own.examples ?? []) : examplesFrom(headword, senses),
  }
}

/** The whole dictionary, the most frequent word first. */
export function makeEntries() {
  const headwords = findHeadwords()
  const definitions = new Map(headwords.map(({ word, chinese }) => [word, chinese]))
  const syllables = findSyllables(headwords.map(({ word }) => word))
  return headwords.map((headword, rank) => makeEntry(headword, rank, definitions, syllables))
}
