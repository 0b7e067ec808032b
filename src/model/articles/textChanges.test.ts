/*
 * Checks on one pair of texts that corrections are found, can be undone and keep their places
 * while the text is edited. The same two sentences serve both tests, so the expected changes are
 * three throughout.
 */
import { expect, test } from 'vitest'
import { findChanges, followText, takeBack } from './textChanges'

const old = 'Yesterday I go home.\nI want eat. Do you know how is he?'
const better = 'Yesterday I went home.\nI want to eat. Do you know how he is?'

test('names each change in whole words, and any of them can be taken back alone', () => {
  const changes = findChanges(old, better)
  // An inserted word has nothing on its wrong side, and its right side includes a space; trim
  // removes both from the label.
  expect(changes.map(({ wrong, right }) => `${wrong} → ${right}`.trim())).toEqual([
    'go → went',
    '→ to',
    'is he? → he is?',
  ])
  expect(changes.map((change) => takeBack(better, change))).toEqual([
    better.replace('went', 'go'),
    better.replace('to eat', 'eat'),
    better.replace('he is', 'is he'),
  ])
  expect(findChanges(old, old)).toEqual([])
  // Taken back from the last to the first, because each start counts in the corrected text.
  // Undoing "went" first would shorten the text by two characters and shift the places after it.
  expect(changes.toReversed().reduce(takeBack, better)).toBe(old)
})

test('the changes keep their places while the learner writes on, and one that was rewritten is none any more', () => {
  const changes = findChanges(old, better)
  const longer = better.replace('home', 'home very late')
  const followed = followText(changes, better, longer)
  expect(followed.toReversed().reduce(takeBack, longer)).toBe(old.replace('home', 'home very late'))
  // Only the change that was overwritten is dropped; the two behind it move along by two
  // characters.
  expect(followText(changes, better, better.replace('went', 'walked'))).toHaveLength(2)
  expect(followText(changes, better, '')).toEqual([])
})
