import type { GenericSchema, InferOutput } from 'valibot'
import { logError } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { read } from '#/base/schema'
import type { ResultData } from './ResultData'

/** Why a call of the API brought no record. */
export interface ApiFailure {
  /**
   * "unreached": there was no connection, or the server can't answer now; the same call may succeed later.
   * "refused": the server said no, and would do so again.
   * "unreadable": it answered, but not what was asked for.
   */
  readonly kind: 'unreached' | 'refused' | 'unreadable'
  readonly code: number
  /** For the learner; the client has shown it when it was asked to. */
  readonly message: string
}

/** Too late, too many, or a session that is just being renewed. */
const passing = [401, 408, 429, 4001]

/** Whether the same call may succeed later. */
export function isPassing({ code, httpStatusCode = 0 }: ResultData): boolean {
  // Without an answer of the API, only the status tells; 200 comes from a hotel's login page, 403 from a firewall.
  const status = code < 0 ? httpStatusCode : code
  return passing.includes(status) || (status >= 500 && status < 600) || (code < 0 && (status < 400 || status === 403))
}

/** Turns an answer into the record that it should hold. */
export function readRecord<Schema extends GenericSchema>(
  answer: ResultData,
  schema: Schema,
): Outcome<InferOutput<Schema>, ApiFailure> {
  const { code, message = '', result } = answer
  if (code !== 200) return refusal({ kind: isPassing(answer) ? 'unreached' : 'refused', code, message })
  const record = read(schema, result)
  if (record.ok) return success(record.value)
  logError(`The answer of the API is unreadable: ${record.error}`)
  return refusal({ kind: 'unreadable', code, message })
}
