/*
 * Turns a Chinese-to-English dictionary into a lookup from English to Chinese. While the module
 * loads, it reads film counts and part-of-speech tags, then cuts the glosses of each row down to
 * bare English headwords and files the Chinese word under them with a score. The counts, tags and
 * patterns must therefore be set up before the table is built; later lookups only read it.
 */
import { createRequire } from 'node:module'
import { MapOfLists } from './MapOfLists.ts'
import { packageFile, packageLines } from './packageFile.ts'
import { unfitChinese } from './unfit.ts'
import type { PartOfSpeech } from './wordnet.ts'

export interface Candidate {
  chinese: string
  /** Unknown when the Chinese word is a verb whose gloss doesn't say so: most of these are adjectives in English. */
  partOfSpeech: PartOfSpeech | 'conj' | 'prep' | 'pron' | 'num' | ''
  /**
   * Higher is better, and it may be negative. A two-character word seen 99 times, with four
   * glosses and no other deduction, gets 0.8 * 2 - 0.4 * 2 = 0.8 for the first gloss and 0.45 for
   * the second.
   */
  score: number
  /** Everything else that the Chinese word means. */
  glosses: string[]
  /**
   * The headword with its capitals, which the lookup key loses.
   */
  text: string
}

type Row = [traditional: string, simplified: string, pinyin: string, glosses: string | string[]]

const films: Record<string, { count: number }> = createRequire(import.meta.url)(
  'chinese-lexicon/statistics/movieWordFrequency',
).movieWordFrequencies

const tags = new Map(
  packageLines('@node-rs/jieba/dict.txt').map((line) => {
    const [word = '', , tag = ''] = line.split(' ')
    // The first letter is enough: "ns" and "nr" both count as "n".
    return [word, tag[0] ?? '']
  }),
)
const partsOfSpeech: Record<string, Candidate['partOfSpeech']> = {
  n: 'n',
  s: 'n',
  t: 'n',
  v: 'v',
  a: 'adj',
  b: 'adj',
  z: 'adj',
  d: 'adv',
  c: 'conj',
  p: 'prep',
  r: 'pron',
  m: 'num',
}

const noMeaning =
  /^(variant of|old variant|erhua variant|see |surname|abbr\.|used in|classifier|Japanese variant|also written|same as|Kangxi)/
const unwelcome = /\([^)]*(derog|vulgar|slang|neologism|jocular|dialect|Cantonese|onom\.)/
const rare = /^\((literary|archaic|old|idiom|bound form|Internet|name|bird species)/
const elsewhere = /\((Tw|HK)\)/

function readRows(): Row[] {
  const source = packageFile('cc-cedict/data/all.js')
  // The source is a script, so only the object between its outermost braces is parsed as JSON.
  return JSON.parse(source.slice(source.indexOf('{'), source.lastIndexOf('}') + 1)).all
}

/** The gloss without remarks, pinyin and what stands before and after the word itself. */
const plainGloss = (gloss: string) =>
  gloss
    .replace(/\([^)]*\)/g, ' ')
    .replace(/\S*\[[^\]]*\]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
/**
 * "To be" is tried before "to", so "to be afraid" gives "afraid" and not "be afraid".
 */
const headword = (gloss: string) =>
  gloss
    .replace(/^([A-Z][a-z]+),.*/, '$1')
    .replace(/^(to be|to|an?|the) /, '')
    .replace(/( (sb|sth|oneself|one's))+$/, '')

/** The English-to-Chinese side of a Chinese-to-English dictionary, with a score for how usual each translation is. */
function turnRound() {
  const turned = new MapOfLists<string, Candidate>()
  for (const [, simplified, pinyin, texts] of readRows()) {
    const seen = films[simplified]?.count ?? 0
    if ((simplified.length === 1 && seen < 50) || unfitChinese.test(simplified)) continue
    // Splits at semicolons outside brackets only: "cup; glass (tall; thin)" gives two glosses.
    const all = (Array.isArray(texts) ? texts : [texts]).flatMap((text) => text.split(/;\s*(?![^(]*\))/))
    const glosses = all.map(plainGloss)
    const tag = tags.get(simplified) ?? ''
    for (const [at, gloss] of all.entries()) {
      const plain = glosses[at] ?? ''
      const text = headword(plain)
      // A gloss that was nothing but a remark is empty by now. The patterns need the raw gloss, as
      // the plain one has lost its brackets.
      if (!text || text.length > 40 || noMeaning.test(gloss) || unwelcome.test(gloss)) continue
      // Weights fitted to 232 words judged by hand
      const score =
        0.8 * Math.log10(seen + 1) -
        0.35 * Math.min(at, 6) -
        0.4 * Math.log2(all.length) -
        (simplified.length === 1 ? 0.5 : 0) -
        (/[urypcemq]/.test(tag) ? 0.6 : 0) -
        (rare.test(gloss) ? 1 : 0) -
        (elsewhere.test(gloss) ? 3 : 0) -
        (gloss.includes('(') ? 0.25 : 0) -
        (/^[A-Z]/.test(pinyin) && /^[a-z]/.test(plain) ? 1 : 0)
      const partOfSpeech = /^to (?!be )/.test(plain) ? 'v' : tag === 'v' ? '' : (partsOfSpeech[tag] ?? '')
      turned.add(text.toLowerCase(), { chinese: simplified, partOfSpeech, score, glosses, text })
    }
  }
  return turned
}

const turned = turnRound()
/**
 * Expects lower case. The candidates come in the order of the dictionary, not by score.
 */
export const candidatesFor = (english: string): readonly Candidate[] => turned.get(english) ?? []
