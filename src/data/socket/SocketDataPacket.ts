import { isJsonObject } from '#/base/json'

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
  const json = typeof frame === 'string' ? parse(frame) : undefined
  if (!isJsonObject(json)) return undefined
  const text = (value: unknown) => (value === undefined || value === null ? null : String(value))
  const timestamp = text(json.timestamp)
  return {
    requestId: text(json.requestId),
    type: text(json.type),
    token: text(json.token),
    timestamp: timestamp && /^-?\d+$/.test(timestamp) ? Number(timestamp) : null,
    dataBody: json.dataBody ?? null,
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
