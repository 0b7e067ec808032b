/*
 * Checks the text helpers of this folder, mostly by tables of an input and its expected result.
 * Cutting into tokens, counting words and cleaning words each have rules of their own for
 * apostrophes and scripts, so the same text may give different pieces in each. The last tables
 * cover language codes, patterns, system versions and the ways a link can take.
 */
import { describe, expect, test } from 'vitest'
import { countWords, cutToWords } from './countWords'
import { handleUrlNavigation } from './handleUrlNavigation'
import { isVersionGreaterThanOrEqual } from './isVersionGreaterThanOrEqual'
import { normalizeENPunctuation } from './normalizeENPunctuation'
import { normalizeLanguageCode } from './normalizeLanguageCode'
import { isEmail, isEnglish, isUserName } from './patterns'
import { tokenize } from './tokenize'
import { extractEnglishWord, isEnglishWord, normalizeWordForMatch, stripPunctuation } from './words'

describe('tokens', () => {
  test('know their kind and place', () => {
    expect(tokenize("I'm 42!")).toEqual([
      { start: 0, end: 3, word: "I'm", type: 'word' },
      { start: 3, end: 4, word: ' ', type: 'space' },
      { start: 4, end: 6, word: '42', type: 'number' },
      { start: 6, end: 7, word: '!', type: 'other' },
    ])
  })

  // What is neither word nor number is cut by UTF-16 units, so the emoji gives two halves. An
  // apostrophe with no letter after it stands alone.
  test.each([
    ["'tis dogs'", ["'tis", ' ', 'dogs', "'"]],
    ['abc123 café', ['abc', '123', ' ', 'café']],
    ['你好 \t😀', ['你好', ' ', '\t', '\ud83d', '\ude00']],
    ['', []],
  ])('%j is cut into %j', (text, words) => {
    expect(tokenize(text).map((token) => token.word)).toEqual(words)
  })
})

test('cleans words for the dictionary and for comparing', () => {
  expect([isEnglishWord('好a'), isEnglishWord('好 1')]).toEqual([true, false])
  expect(extractEnglishWord("“don't”, well-known 2é")).toBe("don'twell-known2")
  // A last full stop stays only after two or more single letters with a stop each: "U.S.," loses
  // its comma first and then fits.
  const stripped = ['“Don’t,”', 'well-known!', ' café.', 'a.m.', 'U.S.,', 'Hello, world!', '…?', 'pencil, '].map(
    stripPunctuation,
  )
  expect(stripped).toEqual(["Don't", 'well-known', 'café', 'a.m.', 'U.S.', 'Hello, world', '', 'pencil'])
  expect(normalizeWordForMatch('Hello,')).toBe('hello')
  expect(normalizeENPunctuation('“It’s—well…” 1–2')).toBe('"It\'s--well..." 1-2')
})

// "don't" is one word and one apostrophe. In the last row only か and 𠀀 count: emoji, joiners, the
// combining mark and é don't.
test.each([
  ['', 0],
  [' \n ', 0],
  ['I love 中文', 4],
  ['Hello, world!', 4],
  ["don't", 2],
  ['2027年', 5],
  ['２，カタカナ 한국', 8],
  ['👩‍👩‍👧 か\u3099 é 𠀀', 2],
])('%j counts %i words', (text, count) => {
  expect(countWords(text)).toBe(count)
})

test.each([
  ['one two three', 2, 'one two '],
  ["I don't", 2, 'I don'],
  ['好𠀀', 1, '好'], // not half a character more
  ['one two', 2, 'one two'],
  ['好', 0, ''],
])('%j cut to %i words is %j', (text, limit, beginning) => {
  expect(cutToWords(text, limit)).toBe(beginning)
})

test.each([
  ['  ', 'zh-hans'],
  ['ZH_CN', 'zh-hans'],
  ['zh_TW', 'zh-hant'],
  ['Chinese-Traditional', 'zh-hant'],
  ['pt-BR', 'pt'],
  ['fr', 'fr'],
  [' Klingon ', 'klingon'],
])('the language "%s" is %s', (name, code) => {
  expect(normalizeLanguageCode(name)).toBe(code)
})

// The last user name has 17 characters, one over the limit.
test.each([
  [isEnglish, "it's time", ['', 'café', 'time!']],
  [isEmail, 'first.last+tag@mail-1.example.org', ['', 'a@b', 'a b@c.de', '@c.de', 'a@c.de\n']],
  [isUserName, 'a.b', ['', 'ab', 'a b', 'a234567890123456x']],
])('%o takes "%s" and refuses %j', (matches, good, bad) => {
  expect(matches(good)).toBe(true)
  expect(bad.filter(matches)).toEqual([])
})

test.each([
  ['15.7.1', false],
  ['16', true],
  ['16.0.1', true],
])('system version %s knows passkeys: %s', (version, answer) => {
  expect(isVersionGreaterThanOrEqual(version)).toBe(answer)
})

test.each([
  ['', []],
  ['/home', ['page /home']],
  ['https://a.b', ['page /web?url=[104,116,116,112,115,58,47,47,97,46,98]']],
  ['tavrino://word/apple', ['app link tavrino://word/apple']],
])('the link "%s" leads to %j', (link, way) => {
  // Both ways write into one list, so a link that took two would show.
  const opened: string[] = []
  handleUrlNavigation(link, {
    navigateTo: (route) => opened.push(`page ${route}`),
    handleDeepLink: (address) => opened.push(`app link ${address}`),
  })
  expect(opened).toEqual(way)
})
