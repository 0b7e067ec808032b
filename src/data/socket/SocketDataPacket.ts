import { type InferOutput, unknown } from 'valibot'
import { parseJson } from '#/base/json'
import { maybe, read, record, textForm, wholeNumberForm } from '#/base/schema'

/** The envelope of every text that goes over the socket, in both directions. */
export type SocketDataPacket = InferOutput<typeof packetSchema>
const packetSchema = record({
  /** A request and its answer have the same one. */
  requestId: textForm,
  /** "ping", "message" or "ack". */
  type: textForm,
  token: textForm,
  timestamp: wholeNumberForm,
  dataBody: maybe(unknown()),
})

/** Nothing when the frame is no packet, as with bytes. */
export function readSocketDataPacket(frame: unknown): SocketDataPacket | undefined {
  const packet = read(packetSchema, typeof frame === 'string' ? parseJson(frame) : undefined)
  return packet.ok ? packet.value : undefined
}
