/*
 * Logs one JSON answer for a chat address and for another one, and checks that just the second
 * leaves its text in the log.
 */
import { expect, test } from 'vitest'
import { appLogger } from '#/base/log'
import { logAnswer } from './requestLog'

test('what is said in a chat stays out of the log', () => {
  const text = '{"result":{"records":[{"content":"My dog died."}]}}'
  for (const path of ['/api/v2/im/dialogue/message/list', '/api/v1/word'])
    logAnswer('GET', new URL(`https://api.test${path}`), new Response(), text)
  const lines = appLogger.state.history
    .map((entry) => JSON.stringify(entry))
    .filter((line) => line.includes('api.test'))
  // Sorted, so the order of the entries doesn't matter.
  expect(lines.map((line) => line.includes('My dog')).sort()).toEqual([false, true])
})
