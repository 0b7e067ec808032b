import { dictionary } from 'cmu-pronouncing-dictionary'
import { openEntries } from './ecdict.ts'
import { frequency, usualNames } from './frequencies.ts'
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
  utah: 'Y UW1 T AA2',
  influencer: 'IH1 N F L UW0 AH0 N S ER0',
  vlog: 'V L AA1 G',
  livestream: 'L AY1 V S T R IY2 M',
  emoji: 'IH0 M OW1 JH IY0',
  gif: 'G IH1 F',
}
for (const [word, text] of Object.entries(corrected)) sounds.set(word, text)

// Here it has the noun or the adjective, and learners meet the verb.
const verbs =
  'graduate associate coordinate estimate nominate advocate degenerate illuminate simulate radiate laminate emasculate ' +
  'invigorate capitulate inaugurate reverberate animate guesstimate'
for (const word of verbs.split(' ')) sounds.set(word, (sounds.get(word) ?? '').replace(/[AI]H0 T$/, 'EY2 T'))

// Here the CMU dictionary has the stress where hardly anybody puts it: "OVERcome".
const stressedByFew =
  'overcome overlook override overrule overdo overreact overturn overtake overthrow overrun overheat overcharge ' +
  'overpay overstate overshadow overreach overburden overcrowded overload overlap overhaul overflow undertake ' +
  'undertaking understate understatement outsmart outdated outwit outweigh outlast outshine outperform outspoken ' +
  'counteract contravene circulation detach unite forbidden capsize annul annulment retort upfront imprecise neolithic ' +
  'picturesque governmental alliteration accountability superimpose extant dumbfound waylay exponent actuate ' +
  'recriminate remunerate demodulate desecrate'
for (const word of stressedByFew.split(' ')) sounds.delete(word)

/** "Organise" and "flavour" sound like "organize" and "flavor"; "floury" like no other word. */
const american = (word: string) => word.replace(/is(?=e|ing|ation)/, 'iz').replace(/(?<!fl)our/, 'or')

const endings: Record<string, string> = {
  ness: 'N AH0 S',
  ly: 'L IY0',
  less: 'L AH0 S',
  able: 'AH0 B AH0 L',
  ful: 'F AH0 L',
}

/** Words that learners know by themselves, too: "how" is none in "floorshow". */
const isPart = (word: string, least: number) =>
  frequency(word) > least && !usualNames.has(word) && !/^(how|port|ally)$/.test(word)

/** "Ringtone" sounds like "ring" and "tone", "insanely" like "insane" with an ending. */
function compose(word: string) {
  for (let at = word.length - 2; at > 2; at--) {
    const [start, end] = [word.slice(0, at), word.slice(at)]
    const first = isPart(start, 20) && sounds.get(start)
    if (!first || (/[^s]s$/.test(start) && !endings[end])) continue // no "motors" and "port"
    const last = endings[end] ?? (end.length > 2 && isPart(end, 100) && sounds.get(end)?.replaceAll('1', '2'))
    if (last) return `${first} ${last}`.replace(/([A-Z]+) \1 /, '$1 ')
  }
}

function findSounds(word: string) {
  const known = (sounds.get(word) ?? sounds.get(american(word)))?.replace(/ #.*/, '') // "# abbrev"
  const { phonetic = '' } = openEntries(word).find((entry) => entry.phonetic) ?? {}
  const other = phonetic && readPhonetic(phonetic, word)
  return known && other ? refineVowels(word, known, other) : known || other || compose(word)
}

const found = new Map<string, string | undefined>()

/** The American sounds of a word, such as "AE1 P AH0 L"; the numbers give the stress of each vowel. */
export function soundsOf(word: string) {
  if (!found.has(word)) found.set(word, findSounds(word))
  return found.get(word)
}

/** Those of a word as it is written: "FAQ" and "WA" are said by their letters, but not "NASA". */
export function soundsAsWritten(name: string) {
  const word = name.toLowerCase()
  const isSpelled = /^[A-Z]{2,4}$/.test(name) && (name.length === 2 || !soundsOf(word))
  return isSpelled ? [...word].map((letter) => dictionary[`${letter}.`]).join(' ') : soundsOf(word)
}
