import { expect, test } from 'vitest'
import { type PlaylistPlayMode, PlayQueue, TrackItem } from './PlayQueue'

const album = { id: 'a', name: 'Stories', coverImage: null }
const queueOf = (index: number, ids = 'abc', playMode: PlaylistPlayMode = 'sequence'): PlayQueue => ({
  album,
  tracks: [...ids].map((id) => TrackItem.from({ id })),
  index,
  playMode,
})

test.each([
  ['single', 'abc', 1, 1, 1],
  ['sequence', 'abc', 1, 2, 1],
  ['sequence', 'abc', 2, undefined, 2],
  ['listLoop', 'abc', 2, 0, 0],
  ['shuffle', 'a', 0, 0, 0],
] as const)(
  'in the mode "%s", of %s the one after place %i is %s, and "play" begins %i',
  (mode, ids, at, next, again) => {
    const queue = queueOf(at, ids, mode)
    expect([PlayQueue.getNextAfterEnd(queue, () => 0.99), PlayQueue.getAgain(queue, () => 0.99)]).toEqual([next, again])
  },
)

test('shuffled, each of the others may follow, and never the same', () => {
  const places = [0, 0.34, 0.67, 0.99].map((value) =>
    PlayQueue.getNextAfterEnd(queueOf(1, 'abcd', 'shuffle'), () => value),
  )
  expect(places).toEqual([0, 2, 3, 3])
})

test.each([
  ['a', 1, 'bc', 0],
  ['b', 1, 'ac', 1],
  ['c', 2, 'ab', 1],
  ['abc', 1, '', -1],
])('without %s, the place %i of "abc" is in "%s" the place %i', (removed, index, left, expected) => {
  const queue = PlayQueue.remove(queueOf(index), ({ articleId }) => removed.includes(articleId))
  expect([queue.tracks.map(({ articleId }) => articleId).join(''), queue.index]).toEqual([left, expected])
  expect(queue.album).toBe(left ? album : null)
})
