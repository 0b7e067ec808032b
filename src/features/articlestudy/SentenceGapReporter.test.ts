/*
 * Checks how the gap between two sentences is measured, and which steps between sentences are
 * reported and how often.
 */
import { expect, test } from 'vitest'
import { makeSentence } from '#/model/articles/testing'
import { measureGap, SentenceGapReporter } from './SentenceGapReporter'

// The previous sentence ends at 12.34. The comma at 12.8 is passed over, so 12.9 gives 560 ms. A
// start at 12.3396 is 0.4 ms early and rounds to 0, while one at 12 is 340 ms early and counts as
// negative.
test.each([
  [
    'the first word that is spoken',
    makeSentence(12.8, 14, [
      [',', 12.8],
      ['word', 12.9],
    ]),
    { gapMs: 560 },
  ],
  ['less than half a millisecond too early', makeSentence(0, 0, [['word', 12.3396]]), { gapMs: 0 }],
  ['a word that begins too early', makeSentence(12, 14, [['word', 12]]), { reason: 'negative_gap' }],
  ['no words', makeSentence(13, 14), { reason: 'empty_next_parts' }],
  ['marks only', makeSentence(13, 14, [['...', 13]]), { reason: 'missing_first_part' }],
])('the gap before a sentence with %s', (_, next, gap) => {
  expect(measureGap(makeSentence(10, 12.34), next)).toEqual(gap)
})

test('each step to the next sentence is told once, and jumps are not', () => {
  const told: unknown[] = []
  const reporter = new SentenceGapReporter(
    { track: (name, facts) => void told.push([name, facts?.sentenceIndex]) },
    'a',
  )
  // Twice as many sentences as the limit of 100 events, so that the loop below runs into it.
  const sentences = Array.from({ length: 200 }, (_, index) => makeSentence(index, index + 0.5, [['word', index]]))
  for (const [from, to] of [
    [0, 1],
    [0, 1],
    [1, 3],
    [3, 2],
  ] as const)
    reporter.reportSentenceGapTransition(sentences, from, to)
  expect(told).toEqual([['learning_article.sentence_gap', '0->1']])
  // Step 0->1 was told above and is skipped, so 99 more fill the limit. The last index has no next
  // sentence and tells nothing.
  for (const index of sentences.keys()) reporter.reportSentenceGapTransition(sentences, index, index + 1)
  expect(told).toHaveLength(100)
})
