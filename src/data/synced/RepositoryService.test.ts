/*
 * Runs the repository of one or more phones against a shared backend and checks what ends up on
 * the phones and there. Before each test a new phone is opened and its learner signed in; the
 * helpers read these shared variables when they are called, so they work only inside a test. Tests
 * cut the network of a device or have the backend misbehave, then undo that and send what waits,
 * by calling waitForPendingWrites or by moving the phone's clock. What the backend really has is
 * judged through a second phone, which starts without a copy of its own.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { type Behaviour, forbidden } from '#/../backend/TestControl'
import { FakeClock } from '#/base/Clock'
import { success } from '#/base/Outcome'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import type { Remote } from '#/platform/remote'
import type { LearnerChanges } from './LearnerChanges'
import { LocalRecords } from './LocalRecords'
import { UserGlossaryBook } from './models/UserGlossaryBook'
import { UserGlossaryBookWord } from './models/UserGlossaryBookWord'
import { UserSentenceBook } from './models/UserSentenceBook'
import { UserSentenceBookSentence } from './models/UserSentenceBookSentence'
import { UserVoiceTone } from './models/UserVoiceTone'
import { UserWordLearningLog } from './models/UserWordLearningLog'
import { UserWordLearningStatus } from './models/UserWordLearningStatus'
import { RepositoryService } from './RepositoryService'
import { type PulledModel, type RecordOf, SyncedModel } from './SyncedModel'
import { syncedModels } from './syncedModels'
import { openPhone, type Phone } from './testing'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let userId: string

beforeEach(async () => {
  phone = await openPhone(backend)
  userId = await phone.signIn()
})

/** Another phone of the same learner, which knows only what the backend does. */
async function openSecondPhone() {
  // The device id of the first phone is what makes this the same learner; signing in with another
  // id gives another learner.
  const second = await openPhone(backend)
  await second.signIn(phone.deviceId)
  return second
}

const clock = new FakeClock()
const awaitRemote = { policy: 'awaitRemote' } as const
/**
 * The glossaryBookId is random, so two calls with one name make two different books. A test that
 * means the same book again has to reuse or spread the first one.
 */
const makeBook = (name = 'Travel') =>
  UserGlossaryBook.create({ userId, name, glossaryBookId: randomUUID(), isDefault: false, type: 'user' }, clock)
const makeWord = (book: UserGlossaryBook, word: string) =>
  UserGlossaryBookWord.create({ userId, userGlossaryBookId: book.id, word }, clock)
const makeStatus = (word: string, learningStatus: string) =>
  UserWordLearningStatus.create({ userId, word, learningStatus }, clock)

/** The words of a book as another phone gets them. */
async function wordsInBackend(book: UserGlossaryBook) {
  // A phone opened for this one look can't answer from an earlier copy. The order by word lets
  // callers compare with a plain list.
  const found = await (await openSecondPhone()).repository.get(
    UserGlossaryBookWord,
    { where: { userGlossaryBookId: book.id }, orderBy: { word: 'asc' } },
    awaitRemote,
  )
  return found.ok ? found.value.map(({ word }) => word) : found.error
}

test('every record comes to another phone as it was written', async () => {
  // Microseconds, because a JavaScript Date holds milliseconds only: a time that went through one
  // on its way would come back without the final 456.
  const time = '2026-01-02T03:04:05.123456+00:00'
  const times = { createdAt: time, updatedAt: time }
  const learned = { firstLearnedAt: time, lastStudiedAt: time, nextReviewAt: time }
  const answer = { learningResult: 3, learningType: 1, statusBefore: 'unseen', statusAfter: 'reviewing' }
  const book = { ...makeBook('生词 "1"'), ...times, description: 'x', wordCount: 7 }
  const counted = { sentenceCount: 0 } // by the backend
  const sentenceBook = UserSentenceBook.create({ userId, name: '例句', isDefault: true, ...counted, ...times }, clock)
  const sentence = {
    userId,
    userSentenceBookId: sentenceBook.id,
    sentence: 'Go!',
    translation: '走！',
    sourcePosition: '{"sentenceIndex":1}',
  }
  // The order counts: a book has to be in the backend before the word or sentence that names it.
  const written: [SyncedModel, object][] = [
    [UserGlossaryBook, book],
    [UserGlossaryBookWord, { ...makeWord(book, "can't"), createdAt: time }],
    [
      UserWordLearningStatus,
      { ...makeStatus('apple', 'reviewing'), ...learned, ...times, easinessFactor: 2.36, intervalDays: 15 },
    ],
    [
      UserWordLearningLog,
      UserWordLearningLog.create({ userId, word: 'apple', ...answer, learningAt: time, responseTimeMs: 900 }, clock),
    ],
    [UserSentenceBook, sentenceBook],
    [UserSentenceBookSentence, UserSentenceBookSentence.create({ ...sentence, ...times }, clock)],
    [
      UserVoiceTone,
      UserVoiceTone.create(
        { userId, key: 'my_voice_1', displayName: '我', audioUrl: 'https://x/1.m4a', ...times },
        clock,
      ),
    ],
  ]
  const second = await openSecondPhone()
  for (const [model, record] of written) {
    expect(await phone.repository.upsert(model, record as RecordOf<SyncedModel>)).toMatchObject({ ok: true })
    const expected = (value: object) => ({ ok: true, isOld: false, value: [value] })
    // A record with a syncedAt may get its time from the backend, so the other phone may have any
    // string there. For other records this is false, and spreading false adds nothing. The copy on
    // the writing phone has to equal the record exactly.
    const arrival = 'syncedAt' in record && { syncedAt: expect.any(String) }
    expect(await second.repository.get(model, {}, awaitRemote)).toEqual(expected({ ...record, ...arrival }))
    expect(await phone.repository.get(model)).toEqual(expected(record))
  }
})

test('what an older version of the app has left to send says nothing of fields that came later', async () => {
  const book = UserSentenceBook.create({ userId, name: 'Travel', isDefault: false }, clock)
  await phone.repository.upsert(UserSentenceBook, { ...book, status: 'HIDDEN' })
  // The key is left out altogether, as an app would do that has never heard of it. The backend
  // then has to take the name 'Trips' and leave 'HIDDEN' as it was, instead of falling back to a
  // default.
  const { status: _, ...older } = { ...book, name: 'Trips' }
  expect(await phone.repository.upsert(UserSentenceBook, older as UserSentenceBook)).toMatchObject({ ok: true })
  expect(await phone.repository.get(UserSentenceBook)).toMatchObject({ value: [{ name: 'Trips' }] })
  const found = await (await openSecondPhone()).repository.get(UserSentenceBook, {}, awaitRemote)
  expect(found).toMatchObject({ value: [{ name: 'Trips', status: 'HIDDEN' }] })
})

test('the records that only the backend writes can all be read', async () => {
  // The seeded rows go to a backend of this test's own, which it also has to close: afterAll
  // closes the shared one.
  const own = await startBackend()
  const learner = await own.seed()
  // These ids are made beforehand because the rows refer to each other: the session names the log,
  // and the item names the session.
  const log = randomUUID()
  const session = randomUUID()
  await learner.add({
    statuses: { apple: 'done' },
    rows: {
      user_word_learning_completion_log: [
        { id: log, status: 'DONE', end_time: '2027-01-01T08:00:00Z', learning_duration: 9000 },
      ],
      word_assessment_sessions: [{ id: session, source_completion_log_id: log }],
      word_assessment_items: [
        { id: randomUUID(), session_id: session, word: 'apple', original_learning_status: 'done' },
      ],
    },
  })
  const { repository, signIn } = await openPhone(own)
  await signIn()
  const pulled = syncedModels.filter((model) => !(model instanceof SyncedModel))
  // Without this count, a filter that finds nothing would let the loop pass unnoticed. The number
  // has to change when a model that can't be written is added or removed.
  expect(pulled).toHaveLength(7)
  for (const model of pulled) {
    const found = await repository.get(model, { limit: 5 }, awaitRemote)
    // The name stands on both sides so that a failure tells which model it was. An old answer
    // doesn't count, since it would not have come from the backend.
    expect([model.name, found.ok && found.value.length > 0 && !found.isOld]).toEqual([model.name, true])
  }
  await own.close()
})

/** A call during which time goes by, until it ends. */
async function inTime<Answer>(call: Promise<Answer>): Promise<Answer> {
  let isOver = false
  void call.finally(() => {
    isOver = true
  })
  // The patience of LearnerChanges runs on the phone's clock, so a call without an answer would
  // never end by itself. Time moves in steps of a second because the limit is set only once the
  // change is stored and has its turn: one big jump could come before that. With a patience of
  // 10,000 ms it takes about ten steps.
  await expect.poll(() => phone.clock.advance(1000).then(() => isOver)).toBe(true)
  return call
}

// Each of these has to count as 'unreached', even the answers with a status of 400 or 500. Only
// for that kind does LearnerChanges let a change wait; after any other failure it drops the change
// and takes it back.
test.each<[string, Behaviour]>([
  ['the connection breaks', { breakAfter: 0 }],
  ['no answer comes', { delayMs: Number.POSITIVE_INFINITY }],
  ['the server has a bad moment', { status: 503 }],
  ['the server fails', { answer: () => Promise.reject(new DOMException('The database is away', 'AbortError')) }],
  ['the database takes too long', { answer: () => Response.json({ code: '57014', message: 'x' }, { status: 500 }) }],
  ['it has a new column', { answer: () => Response.json({ code: 'PGRST204', message: 'x' }, { status: 400 }) }],
])('a change is kept when %s, and sent afterwards', async (_, behaviour) => {
  const book = makeBook()
  await phone.repository.upsert(UserGlossaryBook, book)
  // The book has arrived by now, so the word alone is held up. Only the POST misbehaves, which
  // lets the second phone go on reading and see that the word is missing.
  const recover = backend.behave('POST /data/rest/v1/user_glossary_book_words', behaviour)
  expect(await inTime(phone.repository.upsert(UserGlossaryBookWord, makeWord(book, 'ticket')))).toMatchObject({
    ok: true,
  })
  expect(await phone.repository.get(UserGlossaryBookWord)).toMatchObject({ ok: true, value: [{ word: 'ticket' }] })
  expect(await wordsInBackend(book)).toEqual([])
  recover()
  // As long as the retry delay of LearnerChanges. Nothing here calls waitForPendingWrites, so the
  // timer has to do the sending. That goes on after the clock has moved, hence the poll below.
  await phone.clock.advance(5000) // by itself
  await expect.poll(() => wordsInBackend(book)).toEqual(['ticket'])
})

test('a firewall that refuses the network has changes wait, one that refuses a text only that one', async () => {
  const { repository } = phone
  const book = makeBook()
  await repository.upsert(UserGlossaryBook, book)
  // Everything under /data is refused, so the 403 says nothing about this word, and it waits.
  // Further down the same status meets only the posting of words, and there it counts as a refusal
  // of the change.
  const recover = backend.behave('/data/*', { status: 403 })
  expect(await inTime(repository.upsert(UserGlossaryBookWord, makeWord(book, 'ticket')))).toMatchObject({ ok: true })
  recover()
  await phone.clock.advance(5000)
  await expect.poll(() => wordsInBackend(book)).toEqual(['ticket'])
  const allow = backend.behave('POST /data/rest/v1/user_glossary_book_words', { status: 403 })
  const word = makeWord(book, 'select')
  expect(await inTime(repository.upsert(UserGlossaryBookWord, word))).toEqual({ ok: false, error: 'refused' })
  allow()
  // The refused word doesn't arrive later either: it was taken back and no longer waits.
  expect(await wordsInBackend(book)).toEqual(['ticket'])
})

/** What a phone has of a model, or why it has nothing. */
async function read<Model extends PulledModel>({ repository }: Phone, model: Model, options = {}) {
  // Throwing lets the tests compare plain records. The result no longer tells whether the answer
  // is old, so tests that care about isOld call get themselves.
  const found = await repository.get(model, {}, options)
  if (!found.ok) throw new Error(found.error)
  return found.value
}

test('what was written, written again and deleted underground arrives in its order', async () => {
  const { repository, device } = phone
  const [travel, food] = [makeBook('Travel'), makeBook('Food')]
  // Food reaches the backend before the network goes, so its deletion has to be sent as well.
  // Travel and its words begin without a network.
  await repository.upsert(UserGlossaryBook, food)
  device.network = 'none'
  await repository.upsert(UserGlossaryBook, travel)
  await repository.upsertAll(UserGlossaryBookWord, [makeWord(travel, 'ticket'), makeWord(travel, 'train')])
  const status = makeStatus('ticket', 'unseen')
  await repository.upsert(UserWordLearningStatus, status)
  await repository.upsert(UserWordLearningStatus, { ...status, learningStatus: 'reviewing' })
  // The backend hears of 'train' and of its deletion only later. Were the deletion to overtake the
  // writing, the word would stay there for good.
  await repository.deleteWhere(UserGlossaryBookWord, { userGlossaryBookId: travel.id, word: 'train' })
  await repository.delete(UserGlossaryBook, food)
  expect(await repository.waitForPendingWrites()).toBe(false)

  device.network = 'wifi'
  expect(await repository.waitForPendingWrites()).toBe(true)
  const second = await openSecondPhone()
  expect(await read(second, UserGlossaryBook, awaitRemote)).toMatchObject([{ name: 'Travel' }])
  expect(await read(second, UserGlossaryBookWord, awaitRemote)).toMatchObject([{ word: 'ticket' }])
  expect(await read(second, UserWordLearningStatus, awaitRemote)).toMatchObject([{ learningStatus: 'reviewing' }])
})

test('a refusal changes nothing here, whenever it comes', async () => {
  const { repository, device } = phone
  const book = makeBook()
  await repository.upsert(UserGlossaryBook, book)
  // The backend doesn't accept this type. Its refusal has LearnerChanges fetch the record again,
  // which brings 'user' back.
  const wrong = { ...book, type: 'neither' }
  expect(await repository.upsert(UserGlossaryBook, wrong)).toEqual({ ok: false, error: 'refused' })
  expect(await read(phone, UserGlossaryBook)).toMatchObject([{ id: book.id, type: 'user' }])
  // No method is named, so fetching the record again is forbidden too, and what is here has to
  // come from the records remembered before the change. For the first book that is 'Travel'; for
  // the new one it is nothing, so the book disappears.
  const repair = backend.behave('/data/rest/v1/user_glossary_books', forbidden)
  expect(await repository.upsert(UserGlossaryBook, { ...book, name: 'Food' })).toEqual({ ok: false, error: 'refused' })
  expect(await repository.upsert(UserGlossaryBook, makeBook())).toEqual({ ok: false, error: 'refused' })
  repair()
  expect(await read(phone, UserGlossaryBook)).toMatchObject([{ id: book.id, name: 'Travel' }])

  // Without a network the maker is told of a success and is gone when the refusal comes. Nothing
  // remembers the earlier records by then: the right type can come only from fetching the book
  // again.
  device.network = 'none'
  expect(await repository.upsert(UserGlossaryBook, wrong)).toMatchObject({ ok: true })
  // This book was never written, so the backend refuses its word. That must not hold up 'ticket',
  // which waits behind it.
  await repository.upsert(UserGlossaryBookWord, makeWord(makeBook('of nobody'), 'lost'))
  await repository.upsert(UserGlossaryBookWord, makeWord(book, 'ticket'))
  device.network = 'wifi'
  expect(await repository.waitForPendingWrites()).toBe(true)
  expect(await read(phone, UserGlossaryBook)).toMatchObject([{ id: book.id, type: 'user' }])
  expect(await read(phone, UserGlossaryBookWord)).toMatchObject([{ word: 'ticket' }])
})

test('what one learner did waits until this learner comes back', async () => {
  const { repository, device, signIn } = phone
  device.network = 'none'
  await repository.upsert(UserWordLearningStatus, makeStatus('apple', 'done'))
  const other = await signIn(randomUUID())
  device.network = 'wifi'
  // True although 'apple' still waits: only changes of the learner who is signed in are looked
  // for.
  expect(await repository.waitForPendingWrites()).toBe(true)
  await repository.upsert(UserWordLearningStatus, { ...makeStatus('pear', 'done'), userId: other })
  // The backend's answer lacks 'apple'. It stays because a refresh respects every waiting change,
  // whoever made it.
  expect(await read(phone, UserWordLearningStatus, awaitRemote)).toHaveLength(2) // both lie here
  expect(await read(await openSecondPhone(), UserWordLearningStatus, awaitRemote)).toEqual([])

  await signIn()
  expect(await repository.waitForPendingWrites()).toBe(true)
  expect(await read(await openSecondPhone(), UserWordLearningStatus, awaitRemote)).toMatchObject([{ word: 'apple' }])
})

test('a record that is written after its learner has left waits for that one', async () => {
  const { repository, signIn } = phone
  const book = makeBook()
  await repository.upsert(UserGlossaryBook, book)
  await signIn(randomUUID())
  // Two words take two ways through make: 'apple' is next in line but its learner has left, while
  // 'pear' finds 'apple' waiting before it. Both have to be kept and reported as a success.
  for (const word of ['apple', 'pear'])
    expect(await repository.upsert(UserWordLearningStatus, makeStatus(word, 'done'))).toMatchObject({ ok: true })
  expect(await repository.delete(UserGlossaryBook, book)).toMatchObject({ ok: true })
  expect(await repository.waitForPendingWrites()).toBe(true)

  await signIn()
  expect(await repository.waitForPendingWrites()).toBe(true)
  const second = await openSecondPhone()
  const statuses = await read(second, UserWordLearningStatus, awaitRemote)
  expect(statuses.map(({ word }) => word).toSorted()).toEqual(['apple', 'pear'])
  expect(await read(second, UserGlossaryBook, awaitRemote)).toEqual([])
})

test('a record is kept and waits for the backend, or neither, also when the app ends in the middle', async () => {
  const { repository, databases, device } = phone
  device.network = 'none'
  const save = async () => (await repository.upsert(UserWordLearningStatus, makeStatus('apple', 'done'))).ok
  // First the records that can be read here, then the changes that wait. The expectations below
  // call save before count, and rely on array elements being evaluated from left to right.
  const count = async () => [
    (await read(phone, UserWordLearningStatus)).length,
    (await databases.waitingDB.getAll()).length,
  ]
  // The record can't be stored, so the waiting change must not remain either; otherwise the
  // backend would later get something the learner was told had failed.
  vi.spyOn(databases.syncedDB, 'change').mockRejectedValueOnce(new Error('The disk is full'))
  expect([await save(), await count()]).toEqual([false, [0, 0]])

  // The change is noted as waiting, but its record is never stored: 0 records, 1 change. After the
  // database has been closed, the next read has to make up for it from what waits, which gives 1
  // and 1.
  vi.spyOn(databases.syncedDB, 'change').mockResolvedValueOnce() // as far as the app got
  expect([await save(), await count()]).toEqual([true, [0, 1]])
  await databases.syncedDB.closeDB()
  expect(await count()).toEqual([1, 1])
})

test('what the backend hides from the next learner is not taken for gone', async () => {
  const { databases } = await openTestDatabases()
  const records = new LocalRecords(databases as unknown as Remote<LocalDatabases>)
  const learner = { userId }
  // The learner changes while the question is on its way, so the empty answer is what somebody
  // else may see. Taking it at its word would remove 'apple'; instead the local copy is given and
  // marked as old.
  const select = async () => {
    learner.userId = 'somebody else'
    return success([])
  }
  const changes = { waitForPendingWrites: async () => true } as LearnerChanges
  const repository = new RepositoryService(learner, records, changes, { select })
  await records.change({ model: UserWordLearningStatus.name, saved: [makeStatus('apple', 'done')] })
  const found = await repository.get(UserWordLearningStatus, { where: { userId } }, awaitRemote)
  expect(found).toMatchObject({ isOld: true, value: [{ word: 'apple' }] })
})

test('two phones that both began a book and its words underground end with one', async () => {
  const second = await openSecondPhone()
  // Each phone gives this book an id of its own below, while name and type agree. The collection
  // is already in the backend, so both phones add 'ticket' to the very same book.
  const copy = { ...makeBook('CET-4'), type: 'system' }
  const collection = makeBook()
  await phone.repository.upsert(UserGlossaryBook, collection)
  for (const { repository, device } of [phone, second]) {
    device.network = 'none'
    await repository.upsert(UserGlossaryBook, { ...copy, id: randomUUID() })
    await repository.upsert(UserGlossaryBookWord, makeWord(collection, 'ticket'))
    await repository.upsert(UserWordLearningStatus, makeStatus('ticket', 'reviewing'))
    device.network = 'wifi'
    // The phones send one after the other, so the second one meets what the first has already
    // brought.
    expect(await repository.waitForPendingWrites()).toBe(true)
  }
  const third = await openSecondPhone()
  // Two books are the collection and a single 'CET-4', not one for each phone.
  expect(await read(third, UserGlossaryBook, awaitRemote)).toHaveLength(2)
  expect(await read(third, UserGlossaryBookWord, awaitRemote)).toHaveLength(1)
  // Whole records are compared, ids included: the first phone has to end with the same status as a
  // phone that knows only the backend.
  expect(await read(phone, UserWordLearningStatus, awaitRemote)).toEqual(
    await read(third, UserWordLearningStatus, awaitRemote),
  )
})

test('without the backend, what is here is the answer, and nothing is never taken for none', async () => {
  const { repository, device } = phone
  await repository.upsert(UserGlossaryBook, makeBook())
  device.network = 'none'
  expect(await repository.get(UserGlossaryBook, {}, awaitRemote)).toMatchObject({
    isOld: true,
    value: [{ name: 'Travel' }],
  })
  const policy = 'awaitRemoteWhenNoneExist'
  // Nothing is here and nobody can be asked, so an empty list would claim too much. The default
  // policy below does give the empty list, and with a network this policy may give it too, since
  // the backend has confirmed it.
  expect(await repository.get(UserSentenceBook, {}, { policy })).toEqual({ ok: false, error: 'unreached' })
  expect(await repository.get(UserSentenceBook)).toEqual({ ok: true, isOld: false, value: [] })
  device.network = 'wifi'
  expect(await repository.get(UserSentenceBook, {}, { policy })).toEqual({ ok: true, isOld: false, value: [] })
})

test('what is here comes at once, and what the backend has the next time', async () => {
  const second = await openSecondPhone()
  await phone.repository.upsert(UserGlossaryBook, makeBook('Travel'))
  const books = async () => {
    const found = await second.repository.getWithCacheFirstAndBackgroundSync(UserGlossaryBook)
    return found.ok && found.value.map(({ name }) => name)
  }
  expect(await books()).toEqual(['Travel'])
  await phone.repository.upsert(UserGlossaryBook, makeBook('Food'))
  // 'Food' is in the backend, but this call answers with the copy and fetches in the background.
  // The poll repeats the call until one of them finds what an earlier one fetched.
  expect(await books()).toEqual(['Travel'])
  await expect.poll(books).toEqual(['Travel', 'Food'])
})

test('reads more than the backend gives at once, and asks for more words than an address holds', async () => {
  const book = makeBook()
  // The exact counts would show a word lost or doubled where one request ends and the next begins.
  // The second read also meets 1500 words that are already here and still has to give 2300.
  const words = Array.from({ length: 2300 }, (_, index) => `word ${index}`)
  await phone.repository.upsert(UserGlossaryBook, book)
  const added = await phone.repository.upsertAll(
    UserGlossaryBookWord,
    words.map((word) => makeWord(book, word)),
  )
  expect(added).toMatchObject({ ok: true })
  const second = await openSecondPhone()
  const some = await second.repository.get(UserGlossaryBookWord, { where: { word: words.slice(0, 1500) } }, awaitRemote)
  expect(some.ok && some.value.length).toBe(1500)
  expect(await read(second, UserGlossaryBookWord, awaitRemote)).toHaveLength(2300)
})

test('finds and deletes words whatever marks they have', async () => {
  const book = makeBook()
  // Quotes, commas, backslashes and parentheses are also the punctuation of a list in a PostgREST
  // filter. Unless they are escaped, a word would be split or not found.
  const marked = ['say "hi, you" now', `5'10" tall`, '"', 'and\\or', '(so)']
  await phone.repository.upsert(UserGlossaryBook, book)
  const words = [...marked, 'apple', 'pear'].map((word) => makeWord(book, word))
  await phone.repository.upsertAll(UserGlossaryBookWord, words)
  const second = await openSecondPhone()
  const found = await second.repository.get(UserGlossaryBookWord, { where: { word: marked } }, awaitRemote)
  expect(found.ok && found.value.map(({ word }) => word).toSorted()).toEqual(marked.toSorted())
  // 'apple' shows that plain words go along with the marked ones, 'pear' that nothing else does.
  await phone.repository.deleteWhere(UserGlossaryBookWord, { userGlossaryBookId: book.id, word: [...marked, 'apple'] })
  expect(await wordsInBackend(book)).toEqual(['pear'])
})

test('a value that is missing by mistake deletes nothing', async () => {
  await phone.repository.upsert(UserGlossaryBook, makeBook())
  // No condition at all, and one whose value is undefined: either could otherwise be read as every
  // book of the learner.
  for (const values of [{}, { id: undefined }])
    expect(await phone.repository.deleteWhere(UserGlossaryBook, values)).toEqual({ ok: false, error: 'failed' })
  // Asks the backend, so the book has to have survived there and not just here.
  expect(await read(phone, UserGlossaryBook, awaitRemote)).toHaveLength(1)
})

test('forgets its own copy, but not what still waits', async () => {
  const { repository, device } = phone
  await repository.upsert(UserGlossaryBook, makeBook('Travel'))
  device.network = 'none'
  await repository.upsert(UserGlossaryBook, makeBook('Food'))
  // Still without a network, so 'Travel' can't be fetched again and its absence shows that the
  // copy is gone. 'Food' exists nowhere else yet; losing it would lose what the learner did.
  await repository.dropLocalData(UserGlossaryBook)
  expect(await read(phone, UserGlossaryBook)).toMatchObject([{ name: 'Food' }])
})

test('nobody writes without an account', async () => {
  // This phone never signs in. Writing and reading then fail alike, unless a read says that it
  // needs no account: it gets what is here, which is nothing.
  const { repository } = await openPhone(backend)
  const book = { ...makeBook(), userId: repository.userId }
  expect(await repository.upsert(UserGlossaryBook, book)).toEqual({ ok: false, error: 'signedOut' })
  expect(await repository.get(UserGlossaryBook)).toEqual({ ok: false, error: 'signedOut' })
  expect(await repository.get(UserGlossaryBook, {}, { requiresAuth: false })).toMatchObject({ ok: true, value: [] })
})
