/*
 * Checks that an error's own words settle the kind of failure first, and that the room left counts
 * only when they say nothing.
 */
import { expect, test } from 'vitest'
import { classifyInitFailure } from './classifyInitFailure'

/**
 * Its text names no cause, so the room decides: 100e6 - 99e6 leaves 1e6 bytes, below the 20e6 that
 * are useful, while 91e6 left is 'unknown'.
 */
const ioError = new Error('SQLITE_IOERR: sqlite3 result code 10: disk I/O error')

test.each([
  ['network', new DOMException('dict_search.db: HTTP 503', 'NetworkError'), undefined],
  ['space', new DOMException('', 'QuotaExceededError'), undefined],
  ['space', new Error('No space left on device'), undefined],
  ['space', ioError, { quota: 100e6, usage: 99e6 }],
  ['permission', new DOMException('', 'SecurityError'), undefined],
  ['permission', new Error('attempt to write a readonly database'), { quota: 1, usage: 1 }],
  ['unknown', ioError, { quota: 100e6, usage: 9e6 }],
])('tells what the learner can do: %s', (kind, error, storage) => {
  expect(classifyInitFailure(error, storage)).toBe(kind)
})
