/*
 * Checks which of the learner's words findWordsOfArticle finds, in which order, and how it falls
 * back on headwords.
 */
import { expect, test } from 'vitest'
import { findWordsOfArticle } from './extractOrderedWords'

/**
 * The indexes and times are zero because only the text of a part is read.
 */
const part = (text: string) => ({ part: text, startIndex: 0, endIndex: 0, start: 0, end: 0 })

test("finds the learner's words in an article however they are written, once each and in its order", () => {
  const sentences = [
    { sentence: '“Kites!” A well-known sight; kites, kites.', parts: null },
    { sentence: 'unread', parts: [part('Ice-cream, '), part('then '), part('KITES')] },
  ]
  // "unread" isn't found, since a sentence with parts is read from them alone, and "cream" isn't,
  // since a part is never split at its hyphen. "known" is, because plain sentences are split
  // there.
  const words = ['then', 'cream', 'known', 'Kites', 'kites', 'unread', 'ice-cream'].map((word) => ({ word }))
  expect(findWordsOfArticle(sentences, words).map(({ word }) => word)).toEqual(['Kites', 'known', 'ice-cream', 'then'])
  const headwords = new Map([
    ['kites', 'KITE'],
    ['sight', 'sight'],
    ['kite', 'kite'],
  ])
  // "Kites" leads to the item through its headword and "kite" directly, yet it comes out once.
  const kite = { sentence: 'Kites, kite!', parts: null }
  expect(findWordsOfArticle([kite], [{ word: 'sight' }, { word: 'Kite' }], headwords)).toEqual([{ word: 'Kite' }])
})
