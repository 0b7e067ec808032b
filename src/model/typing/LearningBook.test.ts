import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { type Backend, startBackend } from '#/../backend/server'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { openPhone } from '#/data/synced/testing'
import { FakePreferences } from '#/platform/Preferences'
import { LearningBook } from './LearningBook'

let backend: Backend
beforeAll(async () => {
  vi.stubGlobal('WebSocket', WebSocket) // the client library wants one, and older versions of Node have none
  backend = await startBackend()
})
afterAll(() => backend.close())

async function start() {
  const phone = await openPhone(backend)
  const userId = await phone.signIn()
  const preferences = new FakePreferences()
  const words = ['ticket', 'hotel'].map((word) => ({ id: '', word, addTime: '' }))
  const learningBook = new LearningBook({
    repository: phone.repository,
    catalogue: { getGlossaryBookById: async () => undefined },
    systemWords: {
      getWordsFromSystemGlossaryBook: async (bookId) => (bookId === 'travel' ? words : []),
      fetchSystemGlossaryBookWordsIfNeeded: async () => false,
    },
    learner: phone.supabase.learner,
    preferences,
    getWordFrequencies: async () => new Map([['banana', 5]]),
  })
  const addBook = async (name: string, type: string, glossaryBookId: string) => {
    const isDefault = name === 'Mine'
    const book = UserGlossaryBook.create({ userId, name, type, glossaryBookId, isDefault }, phone.clock)
    await phone.repository.upsert(UserGlossaryBook, book)
    return book.id
  }
  const load = async () => {
    await learningBook.load()
    return learningBook.state
  }
  return { phone, userId, preferences, addBook, load }
}

test('the learner types the chosen book, or else the default one, in the order of the settings', async () => {
  const { phone, userId, preferences, addBook, load } = await start()
  expect(await load()).toEqual({ status: 'ready', book: null })
  const userGlossaryBookId = await addBook('Mine', 'user', crypto.randomUUID())
  expect(await load()).toEqual({ status: 'ready', book: null }) // it is empty
  for (const word of ['cherry', 'Apple', 'banana']) {
    await phone.clock.advance(1000)
    const added = UserGlossaryBookWord.create({ userId, userGlossaryBookId, word }, phone.clock)
    await phone.repository.upsert(UserGlossaryBookWord, added)
  }
  const words = async (order: string) => {
    preferences.set('word_fetch_order', `WordFetchOrderOption.${order}`)
    return (await load()).book?.words
  }
  expect(await words('sequential')).toEqual(['cherry', 'Apple', 'banana'])
  expect(await words('reverse')).toEqual(['banana', 'Apple', 'cherry'])
  expect(await words('alphabetical')).toEqual(['Apple', 'banana', 'cherry'])
  expect(await words('frequency')).toEqual(['banana', 'cherry', 'Apple'])
  expect(await words('random')).toEqual(await words('random'))

  preferences.set(`current_user_glossary_book_id_${userId}`, await addBook('Travel', 'system', 'travel'))
  expect(await load()).toMatchObject({ book: { name: 'Travel', isSystem: true } })
})

test('a book whose words cannot be had is no empty book', async () => {
  const { userId, preferences, addBook, load } = await start()
  preferences.set(`current_user_glossary_book_id_${userId}`, await addBook('Exam', 'system', 'exam'))
  expect(await load()).toEqual({ status: 'failed', book: null })
})
