import type { Clock } from '#/base/Clock'
import { logInfo } from '#/base/log'
import type { Hosts } from '#/data/network/Hosts'
import { Exchange } from './Exchange'
import { requestIdHeaders } from './readAnswer'

const functions = [
  'apply_word_assessment_failure',
  'create_word_assessment_batch',
  'record_word_assessment_evidence',
  'reset_current_glossary_book_progress',
  'start_new_learning_session',
  'finish_current_learning_session',
]
const tables = [
  'view_glossary_book_list',
  'view_glossary_book_categories',
  'view_glossary_word_options',
  'user_glossary_books',
  'user_glossary_book_words',
  'user_word_learning_status',
  'user_word_learning_log',
  'user_word_learning_completion_log',
  'typing_practice_records',
  'typing_word_mistakes',
  'typing_daily_statistics',
]

/** What the log calls a request: enough to find it, nothing of what it is about. */
export function endpointKey(url: URL): string {
  const segments = url.pathname.split('/').filter(Boolean)
  const [table, name = ''] = segments.includes('rest') ? segments.slice(segments.indexOf('rest') + 2) : []
  if (table === 'rpc') return `rpc.${functions.includes(name) ? name : 'other'}`
  if (table) return `rest.${tables.includes(table) ? table : 'other'}`
  return segments[0] === 'auth' && segments[1] ? `auth.${segments[1]}` : 'other'
}

/** For an answer to begin, and for each further piece of it. */
const answerMs = 15_000
const silenceMs = 30_000

/**
 * `fetch` for the client of the hosted backend: with the app's own headers, a line in the log for every request, and an end
 * to the waiting when nothing comes.
 */
export function hostedFetch(
  header: { readonly settable: Record<string, string> },
  clock: Pick<Clock, 'after'>,
  hosts: Pick<Hosts, 'of'>,
  send = (request: Request) => fetch(request),
): typeof fetch {
  return async (input, init) => {
    const request = new Request(input, init)
    const url = new URL(request.url)
    for (const [name, value] of Object.entries(header.settable)) request.headers.set(name, value)
    // The lists of books are the same in every dictionary language.
    if (/\/view_glossary_book_(list|categories)$/.test(url.pathname)) request.headers.delete('Dict-Language')

    const endpoint = endpointKey(url)
    const host = hosts.of(url)
    if (await host.isSilent()) throw new DOMException(`${url.host} does not answer`, 'AbortError')
    logInfo(`HTTP request method=${request.method} endpoint=${endpoint}`, { tag: 'HTTP API' })
    const exchange = new Exchange(clock, request.signal, host)
    // With its cache, the browser sends a question only after the same one before has been answered.
    const sent = send(new Request(request, { signal: exchange.signal, cache: 'no-store' }))
    const answer = await exchange.step(answerMs, 'connectionTimeout', sent).catch((error) => {
      // After any other error the client asks three times more, and learners would wait for over a minute.
      throw new DOMException(String(error), 'AbortError')
    })
    const response = exchange.watch(answer, silenceMs)
    const source = requestIdHeaders.find((name) => response.headers.has(name))
    logInfo(
      `HTTP response status=${response.status} endpoint=${endpoint} ` +
        `request_id_present=${source !== undefined} request_id_source=${source ?? 'absent'}`,
      { tag: 'HTTP API' },
    )
    return response
  }
}
