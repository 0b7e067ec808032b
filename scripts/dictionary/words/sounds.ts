import { dictionary } from 'cmu-pronouncing-dictionary'

// A map, since a plain object would answer for "constructor".
const sounds = new Map(Object.entries(dictionary))
// Where a word is said in two ways, the first one listed is the rarer for these.
const rarerFirst =
  'read lead live wind tear close use wound record perfect excuse bow dr every sometimes subject yours combine ' +
  'convert concrete costume escort essay impact discount transport decade survey update accent chauffeur recall ' +
  'extraordinary'
for (const word of rarerFirst.split(' ')) sounds.set(word, dictionary[`${word}(2)`] ?? '')

sounds.set('qing', 'CH IH1 NG')

/** "Organise" and "flavour" sound like "organize" and "flavor"; "floury" like no other word. */
const american = (word: string) => word.replace(/is(?=e|ing|ation)/, 'iz').replace(/(?<!fl)our/, 'or')

/** The American sounds of a word, such as "AE1 P AH0 L"; the numbers give the stress of each vowel. */
export const soundsOf = (word: string) => (sounds.get(word) ?? sounds.get(american(word)))?.replace(/ #.*/, '') // "# abbrev"
