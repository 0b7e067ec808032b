import { parseJson } from '#/base/json'
import type { Outgoing } from './ApiRequests'
import { type ResultData, readResultData } from './ResultData'

/** Where servers name a request, the most telling first. */
export const requestIdHeaders = ['x-request-id', 'x-trace-id', 'traceparent']

/** What can be told of every answer, whatever it says. */
export function answerFacts({ headers }: Outgoing, response: Response) {
  const requestId =
    requestIdHeaders.map((name) => response.headers.get(name)).find(Boolean) ?? headers.get('X-Request-ID')
  return { httpStatusCode: response.status, requestId: requestId ?? undefined, hasHttpResponse: true }
}

/** The result in an answer with a status from 200 to 299, or why there is none. */
export function readAnswer(
  outgoing: Outgoing,
  response: Response,
  text: string,
  expectWrappedResponse: boolean,
): ResultData {
  const facts = answerFacts(outgoing, response)
  const json = response.headers.get('content-type')?.includes('application/json') ? parseJson(text) : undefined
  const envelope = readResultData(json)
  if (envelope?.code === 200) return { ...envelope, ...facts }
  if (envelope) {
    // There the hosted backend's session ran out, not the learner's.
    const code = envelope.code === 401 && outgoing.url.pathname.startsWith('/bff/') ? 4001 : envelope.code
    return { code, message: envelope.message, failureKind: 'badResponse', ...facts }
  }
  if (json !== undefined && !expectWrappedResponse) return { code: 200, result: json, ...facts }
  const failureKind = text === '' ? 'badResponse' : 'unknown'
  // A page in place of an answer, as the networks of hotels and trains send it, must not pass for a success.
  if (response.status === 200) return { code: -2, failureKind, ...facts }
  return { code: response.status, failureKind, ...facts }
}
