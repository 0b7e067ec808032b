/*
 * Checks that regular endings are added to both the British and the American sounds, and that
 * other forms give an empty list.
 */
import { expect, test } from 'vitest'
import { pronounceForm } from './pronounceForm'

// "knives" leaves the stem "kniv", which no spelling rule makes from "knife", so nothing is
// returned. In "answering" only the British sounds get a linking r, because the American ones
// already end in it.
test.each([
  ['candles', 'candle', ['ˈkændəl', 'ˈkændəl'], ['ˈkændəlz', 'ˈkændəlz']],
  ['Boxes', 'box', ['bɒks', 'bɑːks'], ['bɒksɪz', 'bɑːksɪz']],
  ['houses', 'house', ['haʊs', 'haʊs'], []], // its s is another one
  ["house's", 'house', ['haʊs', 'haʊs'], ['haʊsɪz', 'haʊsɪz']],
  ['tries', 'try', ['traɪ', 'traɪ'], ['traɪz', 'traɪz']],
  ['stopped', 'stop', ['stɒp', 'stɑːp'], ['stɒpt', 'stɑːpt']],
  ['wanted', 'want', ['wɒnt', 'wɑːnt'], ['wɒntɪd', 'wɑːntɪd']],
  ['lied', 'lie', ['laɪ', 'laɪ'], ['laɪd', 'laɪd']],
  ['lying', 'lie', ['laɪ', 'laɪ'], ['laɪɪŋ', 'laɪɪŋ']],
  ['answering', 'answer', ['ˈɑːnsə', 'ˈænsər'], ['ˈɑːnsərɪŋ', 'ˈænsərɪŋ']],
  ['firing', 'fire', ['ˈfaɪə', 'ˈfaɪər'], ['ˈfaɪərɪŋ', 'ˈfaɪərɪŋ']],
  ['went', 'go', ['ɡəʊ', 'ɡoʊ'], []],
  ['fed', 'feed', ['fiːd', 'fiːd'], []],
  ['knives', 'knife', ['naɪf', 'naɪf'], []],
])('%s is pronounced as a form of %s, if that tells how', (form, word, phonetic, expected) => {
  expect(pronounceForm(form, { word, phonetic })).toEqual(expected)
})
