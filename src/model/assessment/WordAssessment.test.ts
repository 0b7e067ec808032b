/*
 * Runs word tests against a real test backend, with a phone whose clock and network the tests
 * control. The helper open signs a learner in, stores the given words as mastered and wires up the
 * services on that phone. From there a test starts an offer, opens the assessment by its id,
 * records words and finishes, partly without a network. Paper results take the same way through
 * PaperGrading.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { openPhone, type Phone } from '#/data/synced/testing'
import type { UserGlossaryBook } from '#/model/books/UserGlossaryBookRepository'
import { UserWordLearningRepository } from '#/model/learning/UserWordLearningRepository'
import { WordAnswers } from '#/model/learning/WordAnswers'
import { FakePreferences } from '#/platform/Preferences'
import { AssessmentEvidence } from './AssessmentEvidence'
import { AssessmentOffers, getOfferAction } from './AssessmentOffers'
import { PaperGrading } from './PaperGrading'
import { WordAssessment } from './WordAssessment'
import { WordAssessmentRepository } from './WordAssessmentRepository'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
// Each test gets a new phone, but all share the one backend, so what an earlier test stored there
// remains.
beforeEach(async () => {
  phone = await openPhone(backend)
})

const place = { userGlossaryBookId: crypto.randomUUID() }

/** An app whose learner has mastered all words of a book. */
async function open(words: readonly string[]) {
  const userId = await phone.signIn()
  const { repository, supabase, clock } = phone
  const procedures = new SupabaseDataSource(supabase)
  // The words are stored one after the other, with the status that makes them eligible for a test.
  for (const word of words)
    await repository.upsert(
      UserWordLearningStatus,
      UserWordLearningStatus.create({ userId, word, learningStatus: 'done' }, clock),
    )
  const assessments = new WordAssessmentRepository(repository, procedures, clock)
  const evidence = new AssessmentEvidence(repository, procedures, phone.outboxes)
  const answers = new WordAnswers(repository, procedures, phone.outboxes)
  const progress = new UserWordLearningRepository(repository, procedures, answers, clock, new FakePreferences())
  // Any id leads to the same empty book, because getWords ignores it and returns the words given
  // to open.
  const books = {
    getBook: async () => ({}) as UserGlossaryBook,
    getWords: async () => words.map((word) => ({ id: word, word, addTime: '' })),
  }
  const offers = new AssessmentOffers({ assessments, evidence, learning: progress, books, clock })
  const learning = { refreshData: async () => {} }
  // Offers, tests and grading share one evidence object, so an offer takes into account what a
  // test has typed but not yet sent.
  const app = { assessments, evidence, offers, progress, learning, clock }
  // Each call makes a new assessment for the same id, as if the learner had left the test and come
  // back.
  const openTest = async (id: string) => {
    const assessment = new WordAssessment(id, undefined, app)
    await assessment.load()
    return assessment
  }
  return { offers, app, openTest }
}

const typed = (word: string, errorCount = 0, hintUsed = false) => ({ wordIndex: 0, word, errorCount, hintUsed })

test('a test goes on where it stood, ends when the backend knows it, and offers the words that are left', async () => {
  const words = Array.from({ length: 23 }, (_, index) => `word${index}`)
  const { offers, openTest } = await open(words)
  const offer = await offers.load(place)
  // One test holds 20 of the 23 words, which leaves 3 for the next.
  expect([getOfferAction(offer), offer.batch.length, offer.eligibleWords.length]).toEqual(['start', 20, 23])
  const id = (await offers.start(place))?.session.id ?? ''
  const first = await openTest(id)
  const [hard, hinted, ...others] = first.state.items.map(({ word }) => word) as [string, string, ...string[]]
  // The last argument tells whether the word is finished. Here a mistake is reported first, and
  // the same word is completed ten minutes later.
  first.record(typed(hard, 1), false)
  await phone.clock.advance(600_000)
  first.record(typed(hard, 1), true)
  expect(getOfferAction(await offers.load(place))).toBe('continue')
  // Starting again must return the open test instead of making a second one.
  expect((await offers.start(place))?.session.id).toBe(id)

  phone.device.network = 'none'
  const second = await openTest(id)
  // The new object knows nothing from the first one, and there is no network. Still the completed
  // word with its mistake must come back as failed, not as pending.
  expect(second.state.items[0]).toMatchObject({ word: hard, result: 'failed' })
  // A word finished with a hint counts as failed too, even without a mistake.
  second.record(typed(hinted, 0, true), true)
  for (const word of others) second.record(typed(word), true)
  await second.finish()
  // Everything has been typed, but the results couldn't be sent, so the test isn't over yet.
  expect(second.state.status).toBe('unfinished')

  phone.device.network = 'wifi'
  // Nothing is typed again: finishing a second time sends what was waiting.
  await second.finish()
  const { status, items, next } = second.state
  expect(status).toBe('finished')
  expect(items.filter(({ result }) => result === 'failed').map(({ word }) => word)).toEqual(
    expect.arrayContaining([hard, hinted]),
  )
  // The clock moved on by 600,000 ms during this word, but 300,000 are recorded.
  expect(items.find(({ word }) => word === hard)).toMatchObject({ errorCount: 1, responseTimeMs: 300_000 })
  // 23 words less the 20 tested leave 3. The two failed words aren't among them.
  expect(next?.eligibleWords).toHaveLength(3)
  const following = await second.startNext()
  expect(following?.session.id).not.toBe(id)
  expect(following?.items).toHaveLength(3)
})

test('no word is asked again because this phone cannot read what it has typed', async () => {
  const { offers, openTest } = await open(['ant'])
  const id = (await offers.start(place))?.session.id ?? ''
  const { itemTable } = phone.databases.waitingDB
  // Only the next read of the waiting results fails. Taking that for an empty queue would ask
  // finished words again, so the first opening must end as "failed", and the second, which can
  // read, goes on to typing.
  vi.spyOn(itemTable, 'getAll').mockRejectedValueOnce(new Error('The file is damaged'))
  expect((await openTest(id)).state.status).toBe('failed')
  expect((await openTest(id)).state.status).toBe('typing')
})

test("another learner's test can't be opened, and without a network nobody knows whose it is", async () => {
  const { offers } = await open(['ant'])
  const id = (await offers.start(place))?.session.id ?? ''
  // A new phone on the same backend, where open signs in another learner.
  phone = await openPhone(backend)
  const { openTest } = await open(['ant'])
  expect((await openTest(id)).state.status).toBe('foreign')
  // An id that doesn't exist gets the same answer as a test of somebody else.
  expect((await openTest('no id')).state.status).toBe('foreign')
  phone.device.network = 'none'
  // Without a network the app can't tell whose test it is, so this is a failure and not "foreign".
  expect((await openTest(id)).state.status).toBe('failed')
})

test('results from paper count once the backend has them, and can be changed until then', async () => {
  const { offers, app } = await open(['ant', 'bee'])
  // start may return nothing. The empty object lets the destructuring pass, and the check below
  // then stops the test with a clear error.
  const { session, items } = (await offers.start(place, 'paper')) ?? {}
  const [one, other] = items ?? []
  if (!session || !one || !other) throw new Error('no test')
  const grading = new PaperGrading(session.id, app)
  await grading.load()
  grading.toggle(one)
  phone.device.network = 'none'
  expect(await grading.submit()).toBe(false)
  expect(grading.state.status).toBe('grading')
  // The marks are swapped after the failed attempt: the first word is right after all, and the
  // other is wrong.
  grading.toggle(one)
  grading.toggle(other)
  phone.device.network = 'wifi'
  expect(await grading.submit()).toBe(true)

  const again = new PaperGrading(session.id, app)
  await again.load()
  // Read afresh, the test has only the second mark. The result for the first word from the failed
  // attempt was withdrawn and never counted.
  expect(again.state).toMatchObject({ status: 'submitted', wrong: new Set([other.id]) })
  // A submitted test ignores toggling; otherwise the set would now hold 2 ids.
  again.toggle(one)
  expect(again.state.wrong.size).toBe(1)
})
