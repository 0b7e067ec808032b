import { isJsonObject, parseJson, readIntegerForm, readTextForm } from '#/base/json'

/** The envelope of every text that goes over the socket, in both directions. */
export interface SocketDataPacket {
  /** A request and its answer have the same one. */
  readonly requestId: string | null
  /** "ping", "message" or "ack". */
  readonly type: string | null
  readonly token: string | null
  readonly timestamp: number | null
  readonly dataBody: unknown
}

/** Nothing when the frame is no packet, as with bytes. */
export function readSocketDataPacket(frame: unknown): SocketDataPacket | undefined {
  const json = typeof frame === 'string' ? parseJson(frame) : undefined
  if (!isJsonObject(json)) return undefined
  return {
    requestId: readTextForm(json, 'requestId'),
    type: readTextForm(json, 'type'),
    token: readTextForm(json, 'token'),
    timestamp: readIntegerForm(json, 'timestamp'),
    dataBody: json.dataBody ?? null,
  }
}
