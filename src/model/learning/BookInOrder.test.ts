import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import type { WordFetchOrder } from '#/model/settings/StudySettingsService'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { FakePreferences } from '#/platform/Preferences'
import { BookInOrder } from './BookInOrder'

function open(words: readonly string[] | undefined) {
  const clock = new FakeClock()
  const book = UserGlossaryBook.create(
    { userId: 'anna', name: 'Fruit', glossaryBookId: 'fruit', isDefault: false, type: 'system' },
    clock,
  )
  const books = {
    loadCurrentGlossaryBook: async () => book,
    getWords: async () => words?.map((word, index) => ({ id: '', word, addTime: `2027-01-0${index + 1}` })),
  }
  const settings = new StudySettingsService(new FakePreferences(), clock)
  return { learningBook: new BookInOrder(books, settings, async () => new Map([['banana', 5]])), settings, clock }
}

test('the words of the book come in the order of the settings', async () => {
  const { learningBook, settings, clock } = open(['cherry', 'Apple', 'banana', 'plum'])
  const inOrder = async (wordFetchOrder: WordFetchOrder) => {
    settings.change({ wordFetchOrder })
    await learningBook.load()
    return learningBook.state.book?.words
  }
  expect(await inOrder('sequential')).toEqual(['cherry', 'Apple', 'banana', 'plum'])
  expect(await inOrder('reverse')).toEqual(['plum', 'banana', 'Apple', 'cherry'])
  expect(await inOrder('alphabetical')).toEqual(['Apple', 'banana', 'cherry', 'plum'])
  expect(await inOrder('frequency')).toEqual(['banana', 'cherry', 'Apple', 'plum'])
  const mixed = await inOrder('random')
  expect(await inOrder('random')).toEqual(mixed)
  await clock.advance(1)
  settings.generateNewRandomSeed()
  expect(await inOrder('random')).not.toEqual(mixed)
})

test.each([
  ['holds no words', [], 'ready'],
  ['cannot be read', undefined, 'failed'],
])('a book that %s is told from others', async (_, words, status) => {
  const { learningBook } = open(words)
  await learningBook.load()
  expect(learningBook.state).toEqual({ status, book: null })
})
