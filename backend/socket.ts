import { upgradeWebSocket } from '@hono/node-server'
import { type Context, Hono } from 'hono'
import type { WSContext } from 'hono/ws'
import { inTurn } from '#/base/timing/inTurn'
import type { Account } from './accounts/Accounts'
import type { Env } from './answers'
import { askerOf, workFor } from './asking'
import type { Coach } from './coach/Coach'
import { pause, type TestControl } from './TestControl'

interface Packet {
  requestId: string | null
  type: string
  token: string | null
  timestamp: number
  dataBody: unknown
}

interface Question {
  readonly body: unknown
  readonly account: Account
  /** The socket that it came by. */
  readonly raw: unknown
  /** What a voice message says. */
  readonly recording: Uint8Array | undefined
  readonly coach: Coach
}

/** What the backend says to a packet, by its type: the body of the answer. */
const answers: Record<string, (question: Question) => unknown> = {
  ping: () => null,
  async ack({ body, account, coach }) {
    const { other } = (body ?? {}) as { other?: unknown }
    if (typeof other === 'string') await coach.resume(account, other)
    return null
  },
  message: ({ body, account, raw, recording, coach }) => coach.take(account, body, { socket: raw, recording }),
}

/** Its recording is the next frame: without that, it hasn't arrived. */
const isVoiceMessage = ({ type, dataBody }: Packet) =>
  type === 'message' && (dataBody as { messageType?: unknown } | null)?.messageType === 'voice'

const error = (errorCode: number, errorMessage: string | null = null) => ({ errorCode, errorMessage })

/** Browsers can't set headers on a socket, so they come as a subprotocol: `h.` and the Base64 of their JSON. */
export function socketHeaders(protocols = ''): Record<string, string> {
  const packed = protocols.split(/, */).find((protocol) => protocol.startsWith('h.'))
  if (!packed) return {}
  try {
    const headers: Record<string, unknown> = JSON.parse(Buffer.from(packed.slice(2), 'base64url').toString())
    return Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), String(value)]))
  } catch {
    return {} // without a token every packet is refused
  }
}

/** The socket of the coach chat. */
export function socket(control: TestControl) {
  async function receive(
    c: Context<Env>,
    headers: Record<string, string>,
    { packet, bytes }: { readonly packet?: Packet; readonly bytes?: ArrayBuffer },
    { ws, inOrder }: { readonly ws: WSContext; readonly inOrder: ReturnType<typeof inTurn> },
  ) {
    const path = `ws:${packet?.type ?? 'binary'}`
    control.record({ method: 'SEND', path, query: {}, headers, body: packet ?? bytes })
    const behaviour = control.next('SEND', path)
    await pause(behaviour?.delayMs)
    if (behaviour?.breakAfter !== undefined) return (ws.raw as { terminate(): void }).terminate()
    if (!packet) return

    // The database may answer the second question first. After a tunnel, several messages come at once.
    const account = await inOrder(() => c.var.accounts.signedIn(headers.token ?? ''))
    const answer = Object.hasOwn(answers, packet.type) ? answers[packet.type] : undefined
    let dataBody: unknown
    if (behaviour?.code !== undefined) dataBody = error(behaviour.code, behaviour.message)
    else if (behaviour?.result !== undefined) dataBody = behaviour.result
    else if (!account) dataBody = error(401)
    else if (bytes && !c.var.room.take(askerOf(c.req.raw, account), bytes.byteLength)) dataBody = error(429)
    else if (!answer) dataBody = error(404, `No answer to "${packet.type}".`)
    else {
      const recording = bytes && new Uint8Array(bytes)
      const question = { body: packet.dataBody, account, raw: ws.raw, recording, coach: c.var.coach }
      dataBody = await workFor(askerOf(c.req.raw, account), () => answer(question))
    }
    ws.send(JSON.stringify({ ...packet, token: null, timestamp: Date.now(), dataBody }))
  }

  return new Hono<Env>().get(
    '/ws',
    upgradeWebSocket((c) => {
      const headers = { ...c.req.header(), ...socketHeaders(c.req.header('sec-websocket-protocol')) }
      const inOrder = inTurn()
      let announced: Packet | undefined
      return {
        onOpen(_, ws) {
          c.var.openSockets.add(ws, headers.token ?? '')
        },
        onClose(_, ws) {
          c.var.openSockets.remove(ws)
        },
        async onMessage({ data }, ws) {
          const voiceMessage = announced
          announced = undefined
          try {
            if (typeof data !== 'string')
              return await receive(c, headers, { packet: voiceMessage, bytes: data as ArrayBuffer }, { ws, inOrder })
            const packet: Packet = JSON.parse(data)
            if (isVoiceMessage(packet)) announced = packet
            else await receive(c, headers, { packet }, { ws, inOrder })
          } catch (problem) {
            console.warn(`A packet that can't be read: ${problem}`)
          }
        },
      }
    }),
  )
}
