/*
 * Checks what the wrapped fetch sends, returns and logs, with a function in place of the network.
 * The first test calls it directly; the second goes through the real Supabase client, because the
 * number of tries depends on how that client takes the error.
 */
import { createClient } from '@supabase/supabase-js'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { appLogger } from '#/base/log'
import { FakeHosts } from '#/data/network/Hosts'
import { hostedFetch } from './hostedFetch'

// Unlisted names become "other", so neither the table "secret" nor the query "word=secret" gets
// into the log.
test.each([
  ['/rest/v1/rpc/start_new_learning_session', 'rpc.start_new_learning_session', 'en_US'],
  ['/rest/v1/rpc/something_else?word=secret', 'rpc.other', 'en_US'],
  ['/rest/v1/user_glossary_books?id=eq.secret', 'rest.user_glossary_books', 'en_US'],
  ['/rest/v1/view_glossary_book_list', 'rest.view_glossary_book_list', null],
  ['/rest/v1/secret', 'rest.other', 'en_US'],
  ['/auth/v1/token', 'auth.v1', 'en_US'],
  ['/storage/v1/object/secret', 'other', 'en_US'],
])('%s is logged as %s', async (path, endpoint, language) => {
  // The log is shared between cases, and the last check compares its whole history.
  appLogger.clear()
  const sent: Request[] = []
  const headers = { settable: { 'Dict-Language': 'en_US', 'Device-Id': 'd' } }
  const fetch = hostedFetch(headers, new FakeClock(), new FakeHosts(), async (request) => {
    sent.push(request)
    return new Response('rows', { headers: { 'x-trace-id': '1' } })
  })
  const response = await fetch(`https://data.example.com${path}`, {
    method: 'POST',
    headers: { apikey: 'k' },
    body: '{}',
  })

  expect(await response.text()).toBe('rows')
  expect(await sent[0]?.text()).toBe('{}')
  // Null stands for a header taken out again: the book list goes without Dict-Language.
  expect(['apikey', 'device-id', 'dict-language'].map((name) => sent[0]?.headers.get(name))).toEqual([
    'k',
    'd',
    language,
  ])
  expect(appLogger.history.map((entry) => entry.text)).toEqual([
    `[HTTP API]HTTP request method=POST endpoint=${endpoint}`,
    `[HTTP API]HTTP response status=200 endpoint=${endpoint} request_id_present=true request_id_source=x-trace-id`,
  ])
})

test('a server that says nothing is asked once, for 15 seconds', async () => {
  globalThis.WebSocket ??= class {} as never // older versions of Node have none, and the client wants one
  const clock = new FakeClock()
  let asked = 0
  const wait = (request: Request) => {
    asked++
    return new Promise<Response>((_, reject) =>
      request.signal.addEventListener('abort', () => reject(request.signal.reason)),
    )
  }
  // The query starts only with `then()`, and its limit only after the wait for `isSilent()`. So
  // the clock may move only once `asked` is 1; earlier, the 15 seconds would pass before the limit
  // runs.
  const fetch = hostedFetch({ settable: {} }, clock, new FakeHosts(clock), wait)
  const client = createClient('https://data.example.com', 'key', { global: { fetch } })
  const answer = client.from('user_glossary_books').select().then()
  await expect.poll(() => asked).toBe(1)
  await clock.advance(15_000)
  expect(await answer).toMatchObject({ data: null, status: 0 })
  expect(asked).toBe(1)
})
