import { expect, test } from 'vitest'
import { read } from '#/base/schema'
import { ArticleSentence, articleSentencesSchema } from './ArticleSentence'

const sentence = { sentence: 'It stopped.', translation: '', startIndex: 0, endIndex: 11 }

test('a file of sentences is read as a whole or not at all', () => {
  const part = { part: 'It', startIndex: 0, endIndex: 2, end: 0.5 }
  expect(read(articleSentencesSchema, [{ ...sentence, end: 2, parts: [part] }])).toEqual({
    ok: true,
    value: [{ ...sentence, start: 0, end: 2, parts: [{ ...part, start: 0 }] }],
  })
  for (const damaged of [{ sentences: [] }, [sentence, { ...sentence, translation: undefined }]])
    expect(read(articleSentencesSchema, damaged).ok).toBe(false)
})

test.each([
  [1.2345, 2.5, 1, 1265],
  [1.2345, 2.5, 2, 633],
  [2, 2, 1, 0],
  [-1, 2, 1, 0],
  [Number.NaN, 2, 1, 0],
])('from %s to %s at speed %s it takes %s ms', (start, end, speed, expected) => {
  expect(ArticleSentence.getDurationMs({ ...sentence, start, end, parts: null }, speed)).toBe(expected)
})
