import { isJsonObject } from '#/base/json'

/** How a request failed on its way. The first kind never left the phone. */
export type HttpTransportFailureKind =
  | 'offlineBeforeRequest'
  | 'connectionTimeout'
  | 'sendTimeout'
  | 'receiveTimeout'
  | 'badCertificate'
  | 'badResponse'
  | 'cancel'
  | 'connectionError'
  | 'unknown'

/**
 * What every call of the API gives back, also when it failed: only the code 200 means success. -1 says that there was no
 * connection, -2 that the request or its answer got lost; any other code comes from the server.
 */
export interface ResultData {
  readonly code: number
  readonly message?: string
  /** The payload; absent on every failure. */
  readonly result?: unknown
  readonly httpStatusCode?: number
  /** The number under which the server's own log knows the request. */
  readonly requestId?: string
  /** True when an answer arrived, also a failing one. */
  readonly hasHttpResponse?: boolean
  /** Present on every failure, absent on success. */
  readonly failureKind?: HttpTransportFailureKind
}

/** The envelope around the API's answers; nothing when the value is none. */
export function readResultData(json: unknown): ResultData | undefined {
  if (!isJsonObject(json) || !Number.isInteger(json.code)) return undefined
  const { code, message, result } = json
  return {
    code: code as number,
    message: typeof message === 'string' ? message : undefined,
    result: result ?? undefined,
  }
}
