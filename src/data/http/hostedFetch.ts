import { logInfo } from '#/base/log'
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

/** `fetch` for the client of the hosted backend: with the app's own headers and a line in the log for every request. */
export function hostedFetch(
  header: { readonly settable: Record<string, string> },
  send = (request: Request) => fetch(request),
): typeof fetch {
  return async (input, init) => {
    const request = new Request(input, init)
    const url = new URL(request.url)
    for (const [name, value] of Object.entries(header.settable)) request.headers.set(name, value)
    // The lists of books are the same in every dictionary language.
    if (/\/view_glossary_book_(list|categories)$/.test(url.pathname)) request.headers.delete('Dict-Language')

    const endpoint = endpointKey(url)
    logInfo(`HTTP request method=${request.method} endpoint=${endpoint}`, { tag: 'HTTP API' })
    const response = await send(request)
    const source = requestIdHeaders.find((name) => response.headers.has(name))
    logInfo(
      `HTTP response status=${response.status} endpoint=${endpoint} ` +
        `request_id_present=${source !== undefined} request_id_source=${source ?? 'absent'}`,
      { tag: 'HTTP API' },
    )
    return response
  }
}
