/*
 * Puts partial events through filterSentryHttpClient5xx and checks its outcomes: dropped as noise,
 * passed on with secrets replaced, or rebuilt as a word book signal. The helper gives back the
 * remaining event together with the breadcrumbs left behind, so each case can state both. The
 * tables pair events that must be dropped with near misses that must get through.
 */
import type { Breadcrumb, ErrorEvent } from '@sentry/browser'
import { expect, test } from 'vitest'
import { filterSentryHttpClient5xx } from './filterSentryHttpClient5xx'

async function filter(event: Partial<ErrorEvent>) {
  const breadcrumbs: Breadcrumb[] = []
  const addBreadcrumb = (breadcrumb: Breadcrumb) => void breadcrumbs.push(breadcrumb)
  const sent = await filterSentryHttpClient5xx({ type: undefined, ...event }, undefined, { addBreadcrumb })
  // Level and timestamp are left out: the time comes from Date.now and would differ in each run.
  return { sent, trace: breadcrumbs.map(({ category, message, data }) => ({ category, message, data })) }
}

/**
 * `more` adds what lies beside the exception, such as the response with its address.
 */
const failure = (type: string, value: string, more: Partial<ErrorEvent> = {}) => ({
  exception: { values: [{ type, value }] },
  ...more,
})
const articles = 'https://api.test/api/v1/articles'
const answerOf = (url: string) => ({ contexts: { response: { url } } })

// Each row holds a name, an event and the breadcrumb it must leave, or null for a silent drop. The
// undelivered event is silent because its address contains "/data/report". The hang is silent
// because it has the mechanism "AppExitInfo" and a breadcrumb tells of the shutdown; the hang in
// the next table has neither and is reported.
test.each([
  [
    'a server error',
    failure('SentryHttpClientError', 'Status code: 503', answerOf(articles)),
    {
      category: 'http.5xx_suppressed',
      message: `HTTP 503 at ${articles}`,
      data: { url: articles, statusCode: 503 },
    },
  ],
  [
    'an unknown host',
    failure('TypeError', "Failed host lookup: 'api.test' (errno = 7)"),
    {
      category: 'network.dns_lookup_suppressed',
      message: 'api.test',
      data: { host: 'api.test', reason: 'failed_host_lookup' },
    },
  ],
  [
    'a host that the browser could not reach',
    failure('TypeError', 'Failed to fetch (api.test)'),
    {
      category: 'network.dns_lookup_suppressed',
      message: 'api.test',
      data: { host: 'api.test', reason: 'failed_host_lookup' },
    },
  ],
  [
    'speech that broke off',
    failure('TtsStreamInterruptedException', 'Connection closed while receiving data, /api/v1/tts/stream'),
    {
      category: 'http.tts_stream_suppressed',
      message: '/api/v1/tts/stream',
      data: { path: '/api/v1/tts/stream', reason: 'tts_stream_connection_closed' },
    },
  ],
  [
    'an event that could not be delivered',
    failure('HTTPClientError', 'status code 503', answerOf('/data/report')),
    null,
  ],
  [
    'a phone that is being switched off',
    {
      exception: { values: [{ type: 'ApplicationNotResponding', value: 'ANR', mechanism: { type: 'AppExitInfo' } }] },
      breadcrumbs: [{ category: 'device.event', data: { action: 'ACTION_SHUTDOWN' } }],
    },
    null,
  ],
])('%s is no fault of the app, and leaves at most a trace', async (_, event, breadcrumb) => {
  expect(await filter(event)).toEqual({ sent: null, trace: breadcrumb ? [breadcrumb] : [] })
})

// Each row misses one condition: 404 lies below 500, the 503 has no address, the hang has no
// mechanism, and the message has no exception at all.
test.each([
  ['a refusal', failure('SentryHttpClientError', 'Status code: 404', answerOf(articles))],
  ['a server error without an address', failure('SentryHttpClientError', 'Status code: 503')],
  ['a hang', failure('ApplicationNotResponding', 'ANR')],
  ['a message', { message: 'hello' }],
])('%s is reported', async (_, event) => {
  // The filter changes the event itself, so it gets a clone; the row stays as it was and can serve
  // as the expected value.
  expect(await filter(structuredClone(event))).toEqual({ sent: { type: undefined, ...event }, trace: [] })
})

// The same secret sits in an exception, a breadcrumb's message and nested data, an address, a
// query string and a response header, with the key in different cases.
test('what is reported holds no secrets', async () => {
  const { sent } = await filter({
    exception: { values: [{ type: 'Error', value: 'GET /a?access_token=abc" failed' }] },
    breadcrumbs: [{ message: 'GET /a?Token=abc', data: { deep: [{ authorization: 'abc' }], page: 2 } }],
    request: { url: 'https://api.test/?lang=en&AUTHORIZATION=abc', query_string: 'token=abc&lang=en' },
    contexts: { response: { headers: { Authorization: 'abc' } } },
  })
  // One search through the whole JSON covers all those places; the checks after it make sure that
  // harmless neighbours such as the page number and the language stay.
  expect(JSON.stringify(sent)).not.toContain('abc')
  // The secret ends at the quotation mark, so the rest of the message survives.
  expect(sent?.exception?.values?.[0]?.value).toBe('GET /a?access_token=[Filtered]" failed')
  expect(sent?.breadcrumbs?.[0]?.data).toEqual({ deep: [{ authorization: '[Filtered]' }], page: 2 })
  expect(sent?.request?.url).toBe('https://api.test/?lang=en&AUTHORIZATION=[Filtered]')
})

test('a signal of the word books is built anew from known names and counts', async () => {
  // Gives two keys with a count of 3, such as "catalogQuery.catalogSearch.degraded". They are used
  // for the input and for the expected result, so they must pass unchanged.
  const subtypeCounts = Object.fromEntries(
    ['catalogQuery.catalogSearch', 'bookLifecycle.createBook'].map((key) => [`${key}.degraded`, 3]),
  )
  // Known names are mixed with free text and foreign keys: the operation "my diary", the tag
  // `word`, the user, the breadcrumb and the note must not come through.
  const { sent } = await filter({
    event_id: '1',
    message: 'glossary.signal',
    tags: { feature: 'glossary', signal_kind: 'failure', operation: 'my diary', outcome: 'degraded', word: 'secret' },
    user: { id: 'ann' },
    breadcrumbs: [{ message: 'a word' }],
    contexts: {
      glossary: {
        item_count_bucket: 'one',
        counts: { learningRead: { degraded: 2, definiteError: 0, other: 5 }, diary: { degraded: 1 } },
        subtype_counts: { ...subtypeCounts, 'learningRead.degraded': 1, 'learningRead.favorite.degraded': 1_000_001 },
        note: 'a word',
      },
    },
  })
  // The whole event is compared, so an extra field would fail. Of the counts only `degraded: 2` is
  // left: the zero, the unknown outcome "other" and the unknown group "diary" are gone. Among the
  // subtypes, the key without a middle part and the count of 1,000,001 are gone too.
  expect(sent).toEqual({
    type: undefined,
    event_id: '1',
    message: 'glossary.signal',
    level: 'warning',
    tags: {
      schema_version: '1',
      feature: 'glossary',
      sampling_unit: 'foreground_session',
      signal_kind: 'failure',
      outcome: 'degraded',
    },
    fingerprint: ['glossary', 'failure', 'all', 'summary'],
    contexts: {
      glossary: {
        schema_version: 1,
        rate_sampled: true,
        sample_rate: 1,
        sampling_unit: 'foreground_session',
        item_count_bucket: 'one',
        counts: { learningRead: { degraded: 2 } },
        subtype_counts: subtypeCounts,
      },
    },
  })
})
