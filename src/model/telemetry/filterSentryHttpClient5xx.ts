/*
 * Decides whether an error event is sent, and in what form. Word book signals are rebuilt, and
 * events without an exception are just scrubbed. Otherwise the first exception is compared with
 * known kinds of network and server trouble, in a fixed order where the first match wins. A match
 * gives null, in some cases with a breadcrumb as its trace; without one the same event object
 * comes back, scrubbed in place.
 */
import type { Breadcrumb, ErrorEvent } from '@sentry/browser'
import { isJsonObject } from '#/base/json'
import { scrub, scrubText } from '#/base/scrub'
import { isGlossarySignal, rebuildGlossarySignal } from './glossarySignal'

/** What goes before an event, as its only trace when it is dropped. */
export type AddBreadcrumb = (breadcrumb: Breadcrumb) => void

/** The names of the errors that stand for a request, a socket and a stream of speech that got lost. */
const httpClientType = /TypeError|FetchError|NetworkError/
const socketType = /WebSocket/
const speechStreamType = 'TtsStreamInterruptedException'
const reportedRequestTypes = ['SentryHttpClientError', 'HTTPClientError']

const speechPath = '/api/v1/tts/stream'
const reportPath = '/data/report'
const receiveTimeout = ['receive timeout', '0:05:00']

const hasAll = (text: string, parts: readonly string[]) => parts.every((part) => text.includes(part))

/**
 * The last look at an event before it is sent: secrets go out of it, and noise is dropped that tells of the network or of the
 * server, not of the app.
 */
export async function filterSentryHttpClient5xx(
  event: ErrorEvent,
  _hint: unknown,
  { addBreadcrumb }: { addBreadcrumb: AddBreadcrumb },
): Promise<ErrorEvent | null> {
  // Comes first, so a signal is judged by its own rules and not by those for exceptions.
  if (isGlossarySignal(event)) return rebuildGlossarySignal(event)
  const exception = event.exception?.values?.[0]
  if (!exception) return scrubEvent(event)
  // These are copies from before the scrubbing: the checks on `value` below still see the original
  // text.
  const { type = '', value = '', mechanism } = exception
  // Returns null so that a caller can drop the event and leave its trace in one statement.
  const drop = (category: string, message: string, data: Record<string, unknown>) => {
    addBreadcrumb({ category, message, data, level: 'warning', timestamp: Date.now() / 1000 })
    return null
  }

  const interruption = findSpeechInterruption(type, value)
  if (interruption) return drop('http.tts_stream_suppressed', speechPath, { path: speechPath, reason: interruption })

  // Has to run before urlOf, whose result is written into a breadcrumb and its message.
  scrubEvent(event)
  // A hang without a sign of the shutdown matches nothing further down and is reported.
  const isHang = type === 'ApplicationNotResponding' && value === 'ANR' && mechanism?.type === 'AppExitInfo'
  if (isHang && isShuttingDown(event)) return null
  if (httpClientType.test(type) && hasAll(value, receiveTimeout) && isPushCheckIn(event)) return null

  const host = httpClientType.test(type) || socketType.test(type) ? findLostHost(value) : undefined
  if (host) return drop('network.dns_lookup_suppressed', host, { host, reason: 'failed_host_lookup' })

  // "Status code: 503" gives 503. Without a match this is NaN, which fails both comparisons below,
  // so the event is kept.
  const statusCode = Number(/status code:?\s*(\d{3})/i.exec(value)?.[1])
  const url = urlOf(event)
  if (!reportedRequestTypes.includes(type) || !(statusCode >= 500 && statusCode < 600) || !url) return event
  // A failed delivery of analytics events is dropped without a trace.
  if (url.includes(reportPath)) return null
  return drop('http.5xx_suppressed', `HTTP ${statusCode} at ${url}`, { url, statusCode })
}

function findSpeechInterruption(type: string, value: string): string | undefined {
  const isSpeech = type === speechStreamType
  // A closed connection counts under a general network error too, as long as the text names the
  // speech path. The timeout below counts only under the speech type, with the network error's
  // name inside the text.
  if ((isSpeech || httpClientType.test(type)) && hasAll(value, ['Connection closed while receiving data', speechPath]))
    return 'tts_stream_connection_closed'
  return isSpeech && httpClientType.test(value) && hasAll(value, receiveTimeout)
    ? 'tts_stream_receive_timeout'
    : undefined
}

const isShuttingDown = ({ breadcrumbs = [] }: ErrorEvent) =>
  breadcrumbs.some(({ category, data }) => category === 'device.event' && data?.action === 'ACTION_SHUTDOWN')

/** The phone's push service signs the device in by itself, and may wait for minutes. */
function isPushCheckIn({ breadcrumbs = [] }: ErrorEvent): boolean {
  // Looks for the latest request that has an address but no status code, so requests that were
  // answered are passed over.
  const last = breadcrumbs.findLast(
    ({ category, data }) => category === 'http' && data?.url && !('status_code' in data),
  )
  // Without such a request the text is "undefined", which doesn't parse, so the answer is false
  // and the constructor below can't throw.
  if (!URL.canParse(String(last?.data?.url))) return false
  const { hostname, pathname } = new URL(String(last?.data?.url))
  return hostname === 'device-provisioning.googleapis.com' && pathname === '/checkin'
}

function findLostHost(value: string): string | undefined {
  // The quoted form goes first: the second pattern would also match 'api.test' but keep the
  // quotation marks.
  const patterns = [
    /Failed host lookup:\s*'([^']+)'/,
    /Failed host lookup:\s*([^\s,]+)/,
    /^Failed to fetch \(([^)]+)\)$/, // a browser doesn't say why
  ]
  return patterns.map((pattern) => pattern.exec(value)?.[1]).find(Boolean)
}

function urlOf({ contexts, request }: ErrorEvent): string | undefined {
  const url = isJsonObject(contexts?.response) ? contexts.response.url : undefined
  // The response's address goes before the request's, and an empty one counts as missing in both.
  return typeof url === 'string' && url !== '' ? url : request?.url || undefined
}

/** Changes the event itself. */
function scrubEvent(event: ErrorEvent): ErrorEvent {
  // Goes through all exceptions, though only the first one decides about dropping.
  for (const exception of event.exception?.values ?? [])
    if (exception.value !== undefined) exception.value = scrubText(exception.value)
  for (const breadcrumb of event.breadcrumbs ?? []) {
    if (breadcrumb.message !== undefined) breadcrumb.message = scrubText(breadcrumb.message)
    if (breadcrumb.data) breadcrumb.data = scrub(breadcrumb.data) as Record<string, unknown>
  }
  const { request, contexts } = event
  if (request?.url) request.url = scrubText(request.url)
  if (request?.query_string) request.query_string = scrub(request.query_string) as typeof request.query_string
  if (contexts?.response) contexts.response = scrub(contexts.response) as typeof contexts.response
  return event
}
