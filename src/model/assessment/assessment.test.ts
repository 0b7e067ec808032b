import { afterAll, beforeEach, expect, test } from 'vitest'
import { startBackend } from '#/../backend/server'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { openPhone, type Phone } from '#/data/synced/testing'
import { AssessmentEvidence } from './AssessmentEvidence'
import { WordAssessmentRepository } from './WordAssessmentRepository'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let userId: string
beforeEach(async () => {
  phone = await openPhone(backend)
  userId = await phone.signIn()
})

async function open(words: readonly string[]) {
  const { repository, supabase, clock } = phone
  const procedures = new SupabaseDataSource(supabase)
  const statuses = words.map((word) => UserWordLearningStatus.create({ userId, word, learningStatus: 'done' }, clock))
  for (const status of statuses) await repository.upsert(UserWordLearningStatus, status)
  return {
    assessments: new WordAssessmentRepository(repository, procedures, clock),
    evidence: new AssessmentEvidence(repository, procedures, phone.outboxes),
    statuses,
  }
}

const typed = { completed: true, hintUsed: false, errorCount: 0, responseTimeMs: 900 }

test('a word that was typed with a mistake is learned again, and the test ends with its last word', async () => {
  const { assessments, evidence, statuses } = await open(['ant', 'bee'])
  const batch = await assessments.createBatch(statuses)
  expect(batch?.items.map(({ result }) => result)).toEqual(['pending', 'pending'])
  const [first, second] = batch?.items ?? []
  if (!first || !second) throw new Error('no items')
  await evidence.add(first, { ...typed, completed: false, errorCount: 1 })
  await evidence.add(first, typed) // without a mistake this time, which doesn't help
  expect((await assessments.createBatch(statuses))?.session.id).toBe(batch?.session.id) // it is still open
  await evidence.add(second, typed)
  expect(await evidence.send()).toBe(true)

  const session = await assessments.getSession(first.sessionId, 'awaitRemote')
  const items = await assessments.getItems(first.sessionId, 'awaitRemote')
  expect([session?.status, items.find(({ id }) => id === first.id)?.result]).toEqual(['completed', 'failed'])
  const learned = await phone.repository.get(UserWordLearningStatus, { where: { userId } }, { policy: 'awaitRemote' })
  const status = (learned.ok ? learned.value : []).find(({ word }) => word === first.word)
  expect(status).toMatchObject({ learningStatus: 'unseen', correctCount: 0 })
})

test('results from a tunnel are shown at once and sent afterwards', async () => {
  const { assessments, evidence, statuses } = await open(['ant'])
  const [item] = (await assessments.createBatch(statuses))?.items ?? []
  if (!item) throw new Error('no item')
  phone.device.network = 'none'
  await evidence.add(item, { ...typed, hintUsed: true })
  expect(await evidence.send()).toBe(false)
  expect((await evidence.apply([item]))?.[0]?.result).toBe('failed')
  phone.device.network = 'wifi'
  expect(await evidence.send()).toBe(true)
  expect((await assessments.getItems(item.sessionId, 'awaitRemote'))[0]?.result).toBe('failed')
})

test('a delivered result stays known in a tunnel, and a test that another phone has finished is over', async () => {
  const { assessments, evidence, statuses } = await open(['ant', 'bee'])
  const place = { userGlossaryBookId: crypto.randomUUID() }
  const [one, other] = (await assessments.createBatch(statuses, place))?.items ?? []
  if (!one || !other) throw new Error('no items')
  const findOpen = () => assessments.getLatestBookSession(place.userGlossaryBookId, 'in_progress', 'awaitRemote')
  await evidence.add(one, typed)
  expect(await evidence.send()).toBe(true)
  phone.device.network = 'none'
  expect(await assessments.getItems(one.sessionId, 'awaitRemote')).toMatchObject([
    { result: 'passed' },
    { id: other.id },
  ])
  expect(await findOpen()).toMatchObject({ id: one.sessionId })

  phone.device.network = 'wifi'
  await new SupabaseDataSource(phone.supabase).rpc('record_word_assessment_evidence', {
    p_assessment_item_id: other.id,
    p_completed: true,
    p_hint_used: false,
    p_error_count: 0,
  })
  expect(await findOpen()).toBeUndefined()
})

test('a mistake that is found only when the results are given again fails the word after all', async () => {
  const { assessments, evidence, statuses } = await open(['ant', 'bee'])
  const [item] = (await assessments.createBatch(statuses, { mode: 'paper' }))?.items ?? []
  if (!item) throw new Error('no item')
  const getResult = async () => {
    await evidence.send()
    const items = await assessments.getItems(item.sessionId, 'awaitRemote')
    return items.find(({ id }) => id === item.id)?.result
  }
  await evidence.add(item, typed)
  expect(await getResult()).toBe('passed')
  await evidence.add(item, { ...typed, errorCount: 1 })
  expect(await getResult()).toBe('failed')
})

test('the words of former tests are fetched once, and then only what is new', async () => {
  const { assessments, evidence, statuses } = await open(['ant', 'bee'])
  const [one, other] = (await assessments.createBatch(statuses))?.items ?? []
  if (!one || !other) throw new Error('no items')
  await evidence.add(one, typed)
  expect(await evidence.send()).toBe(true)
  const look = async () => {
    const items = await assessments.getItemsForUser()
    const request = backend.received('GET /data/rest/v1/word_assessment_items').at(-1)
    return [request?.query.assessed_at !== undefined, ...items.map(({ id, result }) => `${id} ${result}`)]
  }
  expect(await look()).toEqual([false, `${one.id} passed`, `${other.id} pending`])
  await new SupabaseDataSource(phone.supabase).rpc('record_word_assessment_evidence', {
    p_assessment_item_id: other.id,
    p_completed: true,
    p_hint_used: false,
    p_error_count: 0,
  })
  expect(await look()).toEqual([true, `${other.id} passed`, `${one.id} passed`])
})
