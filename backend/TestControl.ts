import { setTimeout as wait } from 'node:timers/promises'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import type { Context, MiddlewareHandler } from 'hono'
import { type Env, refuse } from './answers'

export interface Received {
  readonly method: string
  readonly path: string
  readonly query: Readonly<Record<string, string>>
  /** Names in lower case. */
  readonly headers: Readonly<Record<string, string>>
  /** JSON as its value, a form as an object of texts and files, anything else as text. */
  readonly body: unknown
}

/** How the backend treats some requests instead of answering as usual. */
export interface Behaviour {
  /** Waits first; `Infinity` never answers. */
  delayMs?: number
  /** Refuses with this code: 401 is an expired session. */
  code?: number
  message?: string
  /** Succeeds with this result. */
  result?: unknown
  /** Succeeds with what this makes of the usual result. */
  // biome-ignore lint/suspicious/noExplicitAny: the test knows what the route answers
  change?: (usual: any) => unknown
  /** Answers with this HTTP status and no envelope. */
  status?: number
  /** Answers with whatever this makes. */
  answer?: () => Response | Promise<Response>
  /** Breaks the connection after so many bytes of the answer; 0 sends nothing at all. */
  breakAfter?: number
  /** Only on this host name, for services that have several. */
  host?: string
  /** Only so many times; from then on as usual. */
  times?: number
}

/** As the database answers to what a learner may not do. */
export const forbidden: Behaviour = {
  answer: () => Response.json({ code: '42501', message: 'permission denied' }, { status: 403 }),
}

/**
 * Whether an address of a test means this request: `/v2/user/info` (of the API), `/bff/api/v1/notifications`,
 * `/assets-host/*`, with or without a method before it (`POST /data/rest/v1/user_glossary_books`).
 */
function means(address: string, method: string, path: string): boolean {
  const [, wantedMethod, wanted = ''] = /^(?:([A-Z]+) )?(.*)$/.exec(address) ?? []
  if (wantedMethod && wantedMethod !== method) return false
  return [path, path.replace(/^\/api(?=\/)/, '')].some((name) =>
    wanted.endsWith('*') ? name.startsWith(wanted.slice(0, -1)) : name === wanted,
  )
}

async function readBody({ req }: Context): Promise<unknown> {
  const type = req.header('content-type') ?? ''
  await req.arrayBuffer() // read as bytes first, the body can still be read in any other way
  if (/^(multipart\/form-data|application\/x-www-form-urlencoded)/.test(type)) return req.parseBody({ all: true })
  const text = await req.text()
  try {
    return type.startsWith('application/json') ? JSON.parse(text) : text
  } catch {
    return text
  }
}

/** What tests ask the backend, and tell it. */
export class TestControl {
  readonly #received: Received[] = []
  #rules: { address: string; behaviour: Behaviour; left: number }[] = []

  constructor(private readonly isRecording: boolean) {}

  received(address = '*'): readonly Received[] {
    return this.#received.filter(({ method, path }) => means(address, method, path))
  }

  /** The newest rule for an address holds. The answer takes it back. */
  behave(address: string, behaviour: Behaviour): () => void {
    const rule = { address, behaviour, left: behaviour.times ?? Infinity }
    this.#rules = [rule, ...this.#rules]
    return () => {
      this.#rules = this.#rules.filter((other) => other !== rule)
    }
  }

  record(request: Received) {
    if (this.isRecording) this.#received.push(request)
  }

  /** The behaviour that the next answer follows, if a test asked for one. */
  next(method: string, path: string, host = ''): Behaviour | undefined {
    const rule = this.#rules.find(
      ({ address, behaviour, left }) => left > 0 && means(address, method, path) && (behaviour.host ?? host) === host,
    )
    if (!rule) return undefined
    rule.left--
    return rule.behaviour
  }

  readonly recording: MiddlewareHandler<Env> = async (c, next) => {
    if (this.isRecording) {
      const { method, path } = c.req
      this.record({ method, path, query: c.req.query(), headers: c.req.header(), body: await readBody(c) })
    }
    return next()
  }

  readonly behaving: MiddlewareHandler<Env> = async (c, next) => {
    const behaviour = this.next(c.req.method, c.req.path, new URL(c.req.url).hostname)
    if (!behaviour) return next()
    await pause(behaviour.delayMs)
    if (behaviour.breakAfter === 0) {
      c.env.incoming.socket.destroy()
      return leaveAnswer(c)
    }
    const changed = await changedAnswer(c, behaviour)
    if (changed) c.res = changed
    else await next()
    if (behaviour.change) {
      const usual = await c.res.json()
      c.res = c.json({ ...usual, result: behaviour.change(usual.result) })
    }
    if (behaviour.breakAfter !== undefined) await sendPart(c, behaviour.breakAfter)
  }
}

export async function pause(delayMs = 0) {
  if (delayMs === Infinity) await new Promise(() => {})
  if (delayMs > 0) await wait(delayMs, undefined, { ref: false })
}

function changedAnswer(c: Context, { status, code, message, result, answer }: Behaviour) {
  if (answer) return answer()
  if (status !== undefined) return new Response(null, { status })
  if (code !== undefined) return refuse(c, code, message)
  if (result !== undefined) return Response.json({ code: 200, message: null, result })
  return undefined
}

/** Promises the whole answer and hangs up in the middle of it. */
async function sendPart(c: Context<Env>, bytes: number) {
  const { incoming, outgoing } = c.env
  const body = Buffer.from(await c.res.arrayBuffer())
  outgoing.writeHead(c.res.status, { ...Object.fromEntries(c.res.headers), 'content-length': body.length })
  // A browser throws away what it hasn't read yet when a connection breaks; a busy one needs a moment to read it.
  outgoing.write(body.subarray(0, bytes), () => void pause(300).then(() => incoming.socket.destroy()))
  leaveAnswer(c)
}

/** Tells the server that nothing more is to be sent. */
function leaveAnswer(c: Context) {
  c.res = undefined // else the mark would be copied into a new answer, and not be seen
  c.res = RESPONSE_ALREADY_SENT
}
