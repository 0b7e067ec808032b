/*
 * Checks how a British transcription is read into CMU sounds, and how such sounds then improve the
 * vowels of another source.
 */
import { expect, test } from 'vitest'
import { readPhonetic } from './readPhonetic'
import { refineVowels } from './refineVowels'

// Undefined means that the transcription is refused. "Gravlax" passes in spite of its question
// mark, because all from the semicolon on is dropped first.
test.each([
  ['jitter', "'dʒitә", 'JH IH1 T ER0'],
  ['scurvy', "'skә:vi", 'S K ER1 V IY0'],
  ['warden', "'wɒ:dn", 'W AO1 R D AH0 N'], // only Americans say this r, and nobody writes the weak vowel
  ['bluebird', "'blu:bә:d", 'B L UW1 B ER2 D'],
  ['irreproachable', ".iri'prәutʃәbl", 'IH2 R IH0 P R OW1 CH AH0 B AH0 L'],
  ['gravlax', "'^rævlæks; gr?", 'G R AE1 V L AE0 K S'],
  ['sorrowing', "'sɒrәu", undefined], // that is "sorrow"
  ['couture', "ku'ty?r", undefined],
])('reads how %s sounds', (word, phonetic, sounds) => expect(readPhonetic(phonetic, word)).toBe(sounds))

// Vowels are paired by position, so "chocolate", with two against three, comes back unchanged.
test.each([
  ['habit', 'HH AE1 B AH0 T', 'HH AE1 B IH0 T', 'HH AE1 B IH0 T'],
  ['ability', 'AH0 B IH1 L AH0 T IY0', 'AH0 B IH1 L IH0 T IY0', 'AH0 B IH1 L AH0 T IY0'],
  ['accept', 'AE0 K S EH1 P T', 'AH0 K S EH1 P T', 'AH0 K S EH1 P T'],
  ['forest', 'F AO1 R AH0 S T', 'F AA1 R IH0 S T', 'F OS1 R AH0 S T'],
  ['chocolate', 'CH AO1 K L AH0 T', 'CH AA1 K AH0 L IH0 T', 'CH AO1 K L AH0 T'], // not as many vowels
])('refines the vowels of %s', (word, own, other, better) => expect(refineVowels(word, own, other)).toBe(better))
