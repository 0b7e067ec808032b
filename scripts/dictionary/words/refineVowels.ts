import { vowelLetters } from './readPhonetic.ts'

/** A vowel of the CMU dictionary, and the same one as ECDICT has it. */
interface Place {
  own: string
  other: string
  isFirst: boolean
  isBeforeR: boolean
  /** The letters from this vowel to the end; empty where letters and sounds can't be matched. */
  letters: string
}

/**
 * What the CMU dictionary doesn't tell apart or writes as few people speak, and what it is when ECDICT has another vowel
 * there. AS is the vowel of "ask" and OS that of "sorry", in which the British differ from the Americans.
 */
const refinements: [isMeant: (place: Place) => boolean, vowel: string][] = [
  // "Habit" and "wanted", but not "family", "ability" and "positive"
  [
    ({ own, other, letters }) =>
      own === 'AH0' && other === 'IH0' && (/^[iy](?!l|t[iy]|[aeiou])/.test(letters) || /^e(ts?|d|s)$/.test(letters)),
    'IH0',
  ],
  // "Enjoy", "extreme"
  [({ own, other, isFirst }) => isFirst && /^EH[02]/.test(own) && other === 'IH0', 'IH0'],
  // "Psychiatrist", "dimension"
  [({ own, other, isFirst }) => isFirst && /^[AI]H0/.test(own) && other === 'AY0', 'AY0'],
  // "Accept", "president", "fisherman"
  [({ own, other, isBeforeR }) => !isBeforeR && /^(AE|EH|AH)[02]/.test(own) && other === 'AH0', 'AH0'],
  [({ own, other, letters }) => /^AA[02]/.test(own) && other === 'AH0' && letters === 'a', 'AH0'], // "Africa"
  [({ own, other }) => own === 'ER2' && /^(AH|ER)0/.test(other), 'ER0'], // "liberal"
  [({ own, other }) => own === 'ER0' && /^ER[12]/.test(other), 'ER2'], // "commerce"
  [({ own, other, isBeforeR }) => isBeforeR && /^EH[12]/.test(own) && /^AE/.test(other), 'AE1'], // "apparent"
  [({ own, other, letters }) => /^AA[12]/.test(own) && /^AO/.test(other) && /^a[luw]/.test(letters), 'AO1'], // "chalk"
  [({ own, other }) => /^AE[12]/.test(own) && /^AA/.test(other), 'AS1'],
  [({ own, other, letters }) => /^AO[12]/.test(own) && /^AA/.test(other) && !/^al(?!l[ei])/.test(letters), 'OS1'],
]

const vowel = /[A-Z]+\d/g

/** The sounds of the CMU dictionary, with better vowels where ECDICT knows them. */
export function refineVowels(word: string, sounds: string, otherSounds: string) {
  const others = otherSounds.match(vowel) ?? []
  if (sounds.match(vowel)?.length !== others.length) return sounds
  const letters = vowelLetters(word)
  let number = -1
  return sounds.replaceAll(vowel, (own, start: number) => {
    number++
    const { vowel = '', rest = '' } = letters.length === others.length ? (letters[number] ?? {}) : {}
    const place: Place = {
      own,
      other: others[number] ?? '',
      isFirst: number === 0,
      isBeforeR: sounds.startsWith(' R', start + own.length),
      letters: vowel + rest,
    }
    const [, better] = refinements.find(([isMeant]) => isMeant(place)) ?? []
    return better ? better.replace('1', own.slice(-1)) : own
  })
}
