/*
 * Checks that lines cut off at the full width are joined again, while line breaks made on purpose
 * stay.
 */
import { expect, test } from 'vitest'
import { joinWrappedLines } from './joinWrappedLines'

test('joins lines that were broken off where they were full, and keeps the paragraphs', () => {
  const book = [
    'CHAPTER I. The Gulls',
    '',
    'On Tuesday a boat came without a name. Nobody was in it, but on',
    'the seat lay a warm loaf of bread.',
    'A map lay beside it, of an island that was larger than this one,',
    'with a harbour in the north.',
  ]
  // The full width is 64: after 63 characters "the" no longer fits, so a space joins the lines,
  // but after 34 "A" would.
  expect(joinWrappedLines(book.join('\r\n'))).toBe(`${book[0]}\n\n${book[2]} ${book[3]}\n${book[4]} ${book[5]}`)
})

// One of two breaks in the verses looks cut, which isn't more than half. The words all do, but are
// narrower than 40.
test.each([
  ['verses', 'I wandered far along the sleeping shore\nAnd heard the gulls, and heard the water roar,\nuntil I knew'],
  [
    'sentences',
    'The last bus leaves the station at eleven forty.\nOnly three people are on it.\nThe driver knows them.',
  ],
  [
    'two languages',
    'The last bus leaves the station at eleven\n末班车在十一点四十分发车。\nand stops here.\n停在这里。',
  ],
  ['words', 'to run out of\nto keep up with\nto look forward to\nto put up with'],
])('keeps the lines of %s', (_, text) => {
  expect(joinWrappedLines(text)).toBe(text)
})
