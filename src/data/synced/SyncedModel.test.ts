/*
 * Checks how the fields of a model turn into records and rows, without a database or a network.
 * Records made by `create` go through `toLocalRow` and `toRemoteRow`, and rows come back through
 * `fromRemoteRow`, which either mends a bad value or refuses the row. The tests share one clock
 * that none of them moves, so new times equal `now`.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { GlossaryWordOptions } from './models/GlossaryWordOptions'
import { UserGlossaryBook } from './models/UserGlossaryBook'
import { UserWordLearningStatus } from './models/UserWordLearningStatus'

const clock = new FakeClock()
/**
 * Ids are random, so only their shape can be checked.
 */
const id = expect.stringMatching(/^[0-9a-f-]{36}$/)
const now = '2027-01-01T00:00:00.000Z'
/**
 * A `Date` keeps milliseconds only and would cut .123456 to .123.
 */
const microseconds = '2027-01-02T03:04:05.123456+00:00'

test('a new record says only what its maker knows', () => {
  expect(UserWordLearningStatus.create({ userId: 'anna', word: 'apple' }, clock)).toEqual({
    id,
    userId: 'anna',
    word: 'apple',
    learningStatus: 'unseen',
    familiarityLevel: 0,
    correctCount: 0,
    totalAttempts: 0,
    consecutiveCorrect: 0,
    easinessFactor: 2.5,
    intervalDays: 0,
    repetitionCount: 0,
    firstLearnedAt: null,
    lastStudiedAt: null,
    nextReviewAt: null,
    createdAt: now,
    updatedAt: now,
    syncedAt: null,
  })
})

test('a book has one row here and another in the backend', () => {
  const fields = { userId: 'anna', name: 'Mine', glossaryBookId: 'b1', isDefault: true, type: 'system', filePath: 'x' }
  const book = UserGlossaryBook.create(fields, clock)
  const row = { user_id: 'anna', name: 'Mine', glossary_book_id: 'b1', status: 'NORMAL', created_at: now }
  // SQLite has no booleans, so true is stored as 1 here but stays true for the backend.
  expect(UserGlossaryBook.toLocalRow(book)).toMatchObject({ ...row, is_default: 1, file_path: 'x' })
  const remoteRow = UserGlossaryBook.toRemoteRow(book)
  expect(remoteRow).toMatchObject({ ...row, is_default: true })
  expect(remoteRow).not.toHaveProperty('file_path')
  // `filePath` is a local field: the backend's row lacks it, and 'x' comes back as null.
  expect(UserGlossaryBook.fromRemoteRow(remoteRow)).toEqual({ ok: true, value: { ...book, filePath: null } })
})

test.each([
  ['an unreadable time that may be missing', { next_review_at: 'soon' }, { nextReviewAt: null }],
  ['a time to the microsecond', { next_review_at: microseconds }, { nextReviewAt: microseconds }],
  ['no status', { learning_status: null }, { learningStatus: 'unseen' }],
  ['no word', { word: null }, undefined],
  ['a count that is none', { correct_count: null }, undefined],
])('reads a row of the backend with %s', (_, change, expected) => {
  const status = UserWordLearningStatus.create({ userId: 'anna', word: 'apple' }, clock)
  // The change is spread last and uses column names, so each case spoils one column of an
  // otherwise good row.
  const answer = UserWordLearningStatus.fromRemoteRow({ ...UserWordLearningStatus.toRemoteRow(status), ...change })
  expect(answer).toMatchObject(expected ? { ok: true, value: expected } : { ok: false })
})

test('what to choose from is JSON text here, whatever the backend has', () => {
  const row = { id: '1', word: 'apple', lang: 'all', options: [{ word: 'apple' }], created_at: now, updated_at: now }
  const answer = GlossaryWordOptions.fromRemoteRow(row)
  if (!answer.ok) throw new Error(answer.error)
  expect(answer.value.options).toBe('[{"word":"apple"}]')
})
