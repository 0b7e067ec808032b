import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { TypingLessons } from './TypingLessons'

function start({ length = 45, isSystem = true, position = 0, size = 20 } = {}) {
  const preferences = new FakePreferences({
    typing_practice_position_b1: String(position),
    typing_practice_words_per_chapter: String(size),
  })
  const words = Array.from({ length }, (_, at) => `word ${at}`)
  const book = { id: 'b1', name: 'Travel', isDefault: false, isSystem, words }
  return { lessons: new TypingLessons(preferences), book, saved: () => preferences.get('typing_practice_position_b1') }
}

test.each([
  { position: 43, chapter: 3, startIndex: 3, words: 5 },
  { position: 60, chapter: 1, startIndex: 0, words: 20 },
  { position: 45, chapter: 1, startIndex: 0, words: 20 },
  { position: 3, size: 0, chapter: 1, startIndex: 3, words: 20 },
  { position: 7, length: 10, isSystem: false, chapter: 1, startIndex: 7, words: 10 },
  { position: 12, length: 10, isSystem: false, chapter: 1, startIndex: 0, words: 10 },
])('a book goes on where it was left: %j', ({ chapter, startIndex, words, ...given }) => {
  const { lessons, book } = start(given)
  const lesson = lessons.open(book)
  expect(lesson).toMatchObject({ chapter, startIndex })
  expect(lesson.words).toHaveLength(words)
  expect(lesson.words[startIndex]).toBe(`word ${given.position < book.words.length ? given.position : 0}`)
})

test.each([
  // On the last word of a chapter the next one is remembered, on the last of all the first.
  { chapter: 2, index: 5, saved: '25' },
  { chapter: 2, index: 19, saved: '40' },
  { chapter: 3, index: 4, saved: '0' },
  { chapter: 1, index: 9, length: 10, isSystem: false, saved: '0' },
])('leaving a book remembers the place: %j', ({ chapter, index, saved, ...given }) => {
  const { lessons, book, ...preferences } = start(given)
  lessons.savePosition(lessons.openChapter(book, chapter), index)
  expect(preferences.saved()).toBe(saved)
})
