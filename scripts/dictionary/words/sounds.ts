import { dictionary } from 'cmu-pronouncing-dictionary'
import { openEntries } from './ecdict.ts'
import { readPhonetic } from './readPhonetic.ts'
import { refineVowels } from './refineVowels.ts'

// A map, since a plain object would answer for "constructor".
const sounds = new Map(Object.entries(dictionary))
// Where a word is said in two ways, the first one listed is the rarer for these.
const rarerFirst =
  'read lead live wind tear close use wound record perfect excuse bow dr every sometimes subject yours combine ' +
  'convert concrete costume escort essay impact discount transport decade survey update accent chauffeur recall ' +
  'extraordinary'
for (const word of rarerFirst.split(' ')) sounds.set(word, dictionary[`${word}(2)`] ?? '')

const corrected = {
  qing: 'CH IH1 NG',
  thirty: 'TH ER1 T IY0',
  papa: 'P AA1 P AH0',
}
for (const [word, text] of Object.entries(corrected)) sounds.set(word, text)

// Here the CMU dictionary has the stress where hardly anybody puts it: "OVERcome".
const stressedByFew =
  'overcome overlook override overrule overdo overreact overturn overtake overthrow overrun overheat overcharge ' +
  'overpay overstate overshadow overreach overburden overcrowded overload overlap overhaul overflow undertake ' +
  'undertaking understate understatement outsmart outdated outwit outweigh outlast outshine outperform outspoken ' +
  'counteract contravene circulation detach unite forbidden capsize annul annulment retort upfront imprecise neolithic ' +
  'picturesque governmental alliteration accountability superimpose extant dumbfound waylay exponent'
for (const word of stressedByFew.split(' ')) sounds.delete(word)

/** "Organise" and "flavour" sound like "organize" and "flavor"; "floury" like no other word. */
const american = (word: string) => word.replace(/is(?=e|ing|ation)/, 'iz').replace(/(?<!fl)our/, 'or')

function findSounds(word: string) {
  const known = (sounds.get(word) ?? sounds.get(american(word)))?.replace(/ #.*/, '') // "# abbrev"
  const { phonetic = '' } = openEntries(word).find((entry) => entry.phonetic) ?? {}
  const other = phonetic && readPhonetic(phonetic, word)
  return known && other ? refineVowels(word, known, other) : known || other || undefined
}

const found = new Map<string, string | undefined>()

/** The American sounds of a word, such as "AE1 P AH0 L"; the numbers give the stress of each vowel. */
export function soundsOf(word: string) {
  if (!found.has(word)) found.set(word, findSounds(word))
  return found.get(word)
}
