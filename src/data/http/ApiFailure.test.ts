/*
 * Checks how `readRecord` sorts the API's answers into failures that may pass, refusals and
 * answers that don't fit the schema.
 */
import { string } from 'valibot'
import { expect, test } from 'vitest'
import { appLogger } from '#/base/log'
import { record } from '#/base/schema'
import { readRecord } from './ApiFailure'

const schema = record({ token: string() })

// The same number can mean different things: 403 as the HTTP status beside code -2 may pass, but
// as the API's own code it is a refusal.
test.each([
  [{ code: -1 }, 'unreached'],
  [{ code: -2, failureKind: 'connectionTimeout' }, 'unreached'],
  [{ code: -2, httpStatusCode: 200 }, 'unreached'], // a hotel's login page
  [{ code: -2, httpStatusCode: 403 }, 'unreached'], // a firewall
  [{ code: -2, httpStatusCode: 503 }, 'unreached'],
  [{ code: -2, httpStatusCode: 404 }, 'refused'],
  [{ code: 401 }, 'unreached'],
  [{ code: 4001 }, 'unreached'],
  [{ code: 429 }, 'unreached'],
  [{ code: 500 }, 'unreached'],
  [{ code: 400 }, 'refused'],
  [{ code: 403 }, 'refused'],
  [{ code: 1002 }, 'refused'],
  [{ code: 200, result: {} }, 'unreadable'],
] as const)('%j counts as %s', (answer, kind) => {
  expect(readRecord(answer, schema)).toMatchObject({ ok: false, error: { kind } })
})

// The log is emptied first, so that only this answer can have left the expected words there.
test('names what it could not read, but not its value', () => {
  appLogger.clear()
  readRecord({ code: 200, result: { token: ['s3cret'] } }, schema)
  const log = JSON.stringify(appLogger.history)
  expect(log).toContain('token is no string')
  expect(log).not.toContain('s3cret')
})
