/*
 * Checks how a text is cut into sentences and how these get their times from a recording. Timing
 * cuts the text with splitSentences first and then counts letters and digits along the recording,
 * so another cut gives other times, too. The two tests of timing share one text, which has dots, a
 * colon and apostrophes within its sentences.
 */
import { expect, test } from 'vitest'
import { splitSentences } from './splitSentences'
import { timeSentences } from './timing'

const text = "Mr. Lee's train left at 10:30. He didn't see it."

test('takes the times of words, however the server divides them', () => {
  const words = 'Mr,Lee,s,train,left,at,10,30,He,didn,t,see,it'
    .split(',')
    .map((word, at) => ({ word: ` ${word}`, start: at, end: at + 0.9 }))
  const [first, second] = timeSentences({ text, words })
  // Words 0 to 7 belong to the first sentence, "10" and "30" among them, so it ends at 7 + 0.9.
  expect([first?.start, first?.end, second?.start, second?.end]).toEqual([0, 7.9, 8, 12.9])
  expect(second?.parts[1]).toEqual({ part: "didn't ", start: 9, end: 10.9 })
})

test('shares the time of a segment out among its words', () => {
  const [first, second] = timeSentences({ text, segments: [{ text, start: 1, end: 4.5 }] })
  expect(first?.start).toBe(1)
  expect(second?.end).toBeCloseTo(4.5)
  // 21 of the 33 letters and digits come before: 1 + 21 × 3.5 / 33 is about 3.23, and a precision
  // of 0 allows a difference below 0.5.
  expect(second?.start).toBeCloseTo(3.3, 0)
})

test('finds each sentence where it stands in the text', () => {
  const story = 'A title\n\n  “Stop!” she said.  Dr. Wang (who was late) didn’t.\nWhy?'
  const sentences = splitSentences(story)
  expect(sentences.map(({ sentence }) => sentence)).toEqual([
    'A title',
    '“Stop!” she said.',
    'Dr. Wang (who was late) didn’t.',
    'Why?',
  ])
  for (const { sentence, index } of sentences) expect(story.slice(index).startsWith(sentence)).toBe(true)
  // A single line break is enough to begin a paragraph, as "Why?" shows.
  expect(sentences.map(({ isParagraph }) => isParagraph)).toEqual([true, true, false, true])
})

test('an address without end takes no longer than other words', () => {
  // 12,000 characters without a space, in which an address could begin at 1,500 places.
  const address = `${'http://a'.repeat(1500)}.`
  const sentences = splitSentences(`Look at ${address} Do you see it?`)
  expect(sentences.map(({ sentence }) => sentence)).toEqual([`Look at ${address}`, 'Do you see it?'])
})

test('a number before a sentence belongs to it', () => {
  const sentences = splitSentences('1. Why was he late? Q2. It was 1999. He ate 2.')
  expect(sentences.map(({ sentence }) => sentence)).toEqual(['1. Why was he late?', 'Q2. It was 1999.', 'He ate 2.'])
})

test('the dots in names and addresses end no sentence', () => {
  const sentences = splitSentences('Read www.example.com/page about Node.js. It is free.Nobody pays.')
  expect(sentences.map(({ sentence }) => sentence)).toEqual([
    'Read www.example.com/page about Node.js.',
    'It is free.',
    'Nobody pays.',
  ])
})
