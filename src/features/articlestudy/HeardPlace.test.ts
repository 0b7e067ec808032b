/*
 * Checks which sentence and word count as heard at a given position, first through the plain
 * search, then through the store that follows the voice.
 */
import { expect, test } from 'vitest'
import { makeSentence } from '#/model/articles/testing'
import { startOf } from './ArticleLesson'
import { findArticleSentenceIndexAt, HeardPlace } from './HeardPlace'

test.each([
  [500, -1],
  [1000, 0],
  [2200, 0], // between the two
  [2500, 1],
  [9000, 1],
])('at %i ms the sentence with the index %i is heard', (positionMs, index) => {
  expect(findArticleSentenceIndexAt([makeSentence(1, 2), makeSentence(2.5, 4)], positionMs)).toBe(index)
})

test('words are heard from just before their marks, and a gap in the sound changes nothing', () => {
  const sentences = [
    makeSentence(1, 2, [['One ', 1]]),
    makeSentence(3, 5, [
      ['Two ', 3],
      ['words', 4],
    ]),
  ]
  const place = new HeardPlace()
  const at = (positionMs: number) => {
    place.follow(sentences, positionMs)
    return [place.state.index, place.state.partIndex]
  }
  // The lead is 50 ms: 949 + 50 falls short of the word at 1000, 950 + 50 reaches it. One place is
  // used throughout, so the order of the positions matters.
  expect([0, 949, 950, 2500, 2949, 2950, 3949, 3950, 9000].map(at)).toEqual([
    [0, -1],
    [0, -1],
    [0, 0],
    [0, 0],
    [0, 0],
    [1, 0],
    [1, 0],
    [1, 1],
    [1, 1],
  ])
  expect(at(0)).toEqual([0, -1]) // it is over, and stands at its beginning again
})

test('who goes to a sentence or a word stands there, whatever its time', () => {
  const place = new HeardPlace()
  // Steps of 10.7 ms give starts that are mostly no whole milliseconds, where rounding could miss
  // a mark.
  const starts = Array.from({ length: 5000 }, (_, count) => 2 + count * 0.0107)
  const lost = starts.filter((start) => {
    const sentences = [makeSentence(0, 1), makeSentence(start, start + 1, [['One ', start]])]
    place.follow(sentences, startOf({ start }))
    return place.state.index !== 1 || place.state.partIndex !== 0
  })
  expect(lost).toEqual([])
})
