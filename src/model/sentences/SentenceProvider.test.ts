import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { forbidden } from '#/../backend/TestControl'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import { openPhone, type Phone } from '#/data/synced/testing'
import { FakePreferences } from '#/platform/Preferences'
import { SentenceCollections } from './SentenceCollections'
import { SentenceProvider, searchSentences } from './SentenceProvider'
import { type NewSentence, UserSentenceBookRepository } from './UserSentenceBookRepository'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
beforeEach(async () => {
  phone = await openPhone(backend)
  await phone.signIn()
})

/** The sentence books of an app on this phone. */
function open({ repository } = phone, preferences = new FakePreferences()) {
  const learner = new ValueStore('anna')
  const clock = new FakeClock()
  const repo = new UserSentenceBookRepository(repository, clock)
  const folders = new SentenceCollections(repo, preferences, learner)
  const provider = new SentenceProvider(repo, folders, learner)
  /** One second later each time. */
  const add = async (sentence: string, more: Partial<NewSentence> = {}) => {
    await clock.advance(1000)
    return provider.addSentence({ sentence, sourceType: 'manual', ...more })
  }
  return { provider, folders, repo, clock, learner, preferences, add }
}

/** On another phone of the same learner. */
async function openOther() {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const app = open(other)
  await app.provider.refreshData()
  return app
}

const listed = ({ state }: SentenceProvider) => state.items.map(({ sentence }) => sentence)
const example = { sourceType: 'word_example', sourceId: 'apple' } as const

test('the newest sentence stands first, and an example is kept once from each word', async () => {
  const { provider, folders, add, clock } = open()
  await provider.refreshData()
  const typed = ['Practice makes perfect.', 'Better late than never.']
  expect(await provider.addSentences(typed.map((sentence) => ({ sentence, sourceType: 'manual' })))).toBe(true)
  await clock.advance(1000)
  for (const sourceId of ['apple', 'apple', 'tree']) await add('An apple fell.', { ...example, sourceId })
  expect(listed(provider)).toEqual(['An apple fell.', 'An apple fell.', ...typed.toReversed()])
  expect(provider.isSentenceExistWithSource('an apple FELL. ', example)).toBe(true)
  expect(provider.isSentenceExistWithSource('An apple fell.', { ...example, sourceId: 'pear' })).toBe(false)

  const other = await openOther()
  expect(listed(other.provider)).toEqual(listed(provider))
  expect(other.folders.state.books).toMatchObject([{ id: folders.state.current?.id, sentenceCount: 4 }])
})

test('an example that is kept in a tunnel reaches the other phones, once', async () => {
  const { provider, add } = open()
  await provider.refreshData()
  phone.device.network = 'none'
  expect(await add('An apple fell.', example)).toBe(true)
  const restarted = open()
  await restarted.provider.refreshData()
  expect(await restarted.add('An apple fell.', example)).toBe(true)
  phone.device.network = 'wifi'
  await phone.repository.waitForPendingWrites()
  expect(listed((await openOther()).provider)).toEqual(['An apple fell.'])
})

test('an example that another phone has kept since the list was read is listed when it is kept again', async () => {
  const { provider, repo, add } = open()
  await provider.refreshData()
  await (await openOther()).add('An apple fell.', example)
  await repo.fetchSentences() // for an article, say
  expect(provider.isSentenceExistWithSource('An apple fell.', example)).toBe(false)
  expect(await add('An apple fell.', example)).toBe(true)
  expect(listed(provider)).toEqual(['An apple fell.'])
})

test('what the backend refuses shows as it was', async () => {
  const { provider, folders, add } = open()
  await provider.refreshData()
  for (const sentence of ['One.', 'Two.', 'Three.']) await add(sentence)
  const travel = await folders.create('Travel')
  const { id = '' } = provider.state.items[1] ?? {}
  const before = provider.state.items
  const repair = backend.behave('/data/rest/v1/user_sentence_book_sentences', forbidden)
  expect([
    await add('Four.'),
    await provider.updateSentence(id, { sentence: 'Zwei.', translation: '' }),
    await provider.moveSentenceToBook(id, travel?.id ?? ''),
    await provider.removeSentence(id),
  ]).toEqual([false, false, false, false])
  repair()
  await provider.refreshData()
  expect(provider.state.items).toEqual(before)
})

test('among the sentences of all folders, a moved one stays, and a new one goes into the default folder', async () => {
  const { provider, folders, add, preferences } = open()
  await provider.refreshData()
  const travel = await folders.create('Travel')
  await provider.choose(travel?.id ?? '')
  await add('Mind the gap.', { translation: '小心空隙。' })
  provider.showAllSentences()
  await add('Practice makes perfect.')
  const [perfect, gap] = provider.state.items
  const usual = folders.state.books.find(({ isDefault }) => isDefault)
  expect([perfect?.userSentenceBookId, gap?.userSentenceBookId]).toEqual([usual?.id, travel?.id])
  await provider.moveSentenceToBook(perfect?.id ?? '', travel?.id ?? '')
  await provider.updateSentence(gap?.id ?? '', { sentence: 'Mind the step.', translation: '' })

  const restarted = open(phone, preferences)
  await restarted.provider.refreshData()
  expect(restarted.folders.state).toMatchObject({ showAll: true, current: undefined })
  expect(restarted.provider.state.items).toMatchObject([
    { sentence: 'Practice makes perfect.', userSentenceBookId: travel?.id },
    { sentence: 'Mind the step.', translation: null },
  ])
  await restarted.provider.choose(usual?.id ?? '')
  await vi.waitFor(() => expect([restarted.provider.state.status, listed(restarted.provider)]).toEqual(['ready', []]))
})

test('a deleted folder takes all its sentences along, also those that this phone has never seen', async () => {
  const other = await openOther()
  const travel = await other.folders.create('Travel')
  await other.provider.choose(travel?.id ?? '')
  await other.add('Mind the gap.')
  const { provider, folders } = open()
  await provider.refreshData({ forceRemote: true })
  expect(folders.state.books.find(({ id }) => id === travel?.id)?.sentenceCount).toBe(1)
  expect(await provider.deleteBook(travel?.id ?? '')).toBe(true)
  expect(await provider.deleteBook(folders.state.current?.id ?? '')).toBe(false)

  expect(await other.add('All aboard!')).toBe(false)
  await other.provider.refreshData()
  expect([other.folders.state.current?.isDefault, ...listed(other.provider)]).toEqual([true])
})

test('a search finds sentences by their translations, too', async () => {
  const { provider, add } = open()
  await provider.refreshData()
  await add('Mind the gap.', { translation: '小心空隙。' })
  await add('An iPhone fell.')
  const find = (query: string) => searchSentences(provider.state.items, query).map(({ sentence }) => sentence)
  expect([find('iphone '), find('空隙'), find('mind fell')]).toEqual([['An iPhone fell.'], ['Mind the gap.'], []])
})

test('a sentence that is kept after the others could not be read brings them, too', async () => {
  await (await openOther()).add('One.')
  const { provider, add } = open()
  const repair = backend.behave('GET /data/rest/v1/user_sentence_book_sentences', { status: 500 })
  await provider.refreshData()
  expect(provider.state.status).toBe('failed')
  repair()
  await add('Two.')
  await vi.waitFor(() => expect(listed(provider).toSorted()).toEqual(['One.', 'Two.']))
})

test('nobody waits for an empty folder to be read again before a sentence is kept', async () => {
  const { provider, add } = open()
  await provider.refreshData()
  const repair = backend.behave('GET /data/rest/v1/user_sentence_book_sentences', { delayMs: Number.POSITIVE_INFINITY })
  void provider.refreshData()
  expect(await add('One.')).toBe(true)
  repair()
  expect(listed(provider)).toEqual(['One.'])
})

test('whoever saves a sentence before the folders of a new phone have come waits for them, but not for ever', async () => {
  const { provider, folders, clock } = open()
  phone.device.network = 'none'
  await provider.refreshData()
  const tooEarly = folders.waitForTarget(clock)
  await clock.advance(10_000)
  expect(await tooEarly).toBeUndefined()
  phone.device.network = 'wifi'
  expect(await folders.waitForTarget(clock)).toMatchObject({ isDefault: true })
})
