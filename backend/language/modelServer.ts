/** A language model or a listener behind the chat-completions protocol, hosted or on this machine. */
export interface ModelAddress {
  /** Up to the version: `http://localhost:8080/v1`. */
  readonly url: string
  readonly model: string
  /** Servers on this machine want none. */
  readonly key?: string
  /** Is told of what it may cost: letters that go there and back, or minutes that are heard. */
  readonly onUse?: (amount: number) => void
  /** Waits for the turn of whoever asks. The answer ends it. */
  readonly enter?: () => Promise<() => void>
}

export interface Turn {
  readonly role: 'system' | 'user' | 'assistant'
  readonly content: string
}

export interface Patience {
  /** Until the first word: a local model may have to be loaded first. */
  readonly firstMs: number
  /** Between two pieces. */
  readonly nextMs: number
}

const usualPatience: Patience = { firstMs: 60_000, nextMs: 20_000 }

/** What to tell the learner depends on the kind. The message is for the log, and never holds the key. */
export class ModelError extends Error {
  constructor(
    readonly kind: 'unreached' | 'refused' | 'busy' | 'slow' | 'broken',
    message: string,
  ) {
    super(message)
  }
}

const keyOf = ({ key }: ModelAddress): Record<string, string> => (key ? { authorization: `Bearer ${key}` } : {})

async function request(address: ModelAddress, path: string, init: RequestInit): Promise<Response> {
  let response: Response
  try {
    response = await fetch(`${address.url.replace(/\/$/, '')}${path}`, { method: 'POST', redirect: 'error', ...init })
  } catch (error) {
    if (init.signal?.aborted) throw init.signal.reason
    throw new ModelError('unreached', `No answer from ${new URL(address.url).host}: ${(error as Error).cause ?? error}`)
  }
  if (response.ok) return response
  const isAboutKey = response.status === 401 || response.status === 403 // some servers repeat a part of it
  const text = isAboutKey ? 'The model server wants another key' : (await response.text().catch(() => '')).slice(0, 300)
  const kind = response.status === 429 || response.status >= 500 ? 'busy' : 'refused'
  throw new ModelError(kind, `${response.status} ${address.key ? text.replaceAll(address.key, '…') : text}`)
}

/** The data of an event stream, event by event. */
async function* readEvents(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  let rest = ''
  let data: string[] = []
  const decoder = new TextDecoder() // a letter may lie in two parts
  for await (const part of body) {
    const lines = (rest + decoder.decode(part, { stream: true })).split(/\r\n|\n|\r(?!$)/)
    rest = lines.pop() ?? ''
    for (const line of lines) {
      if (line.startsWith('data:')) data.push(line.slice(line[5] === ' ' ? 6 : 5))
      if (line || data.length === 0) continue
      yield data.join('\n')
      data = []
    }
  }
  if (data.length > 0) yield data.join('\n') // some servers forget the last empty line
}

/** Some models think aloud before they speak: `<think>…</think>`. */
function withoutThoughts(): (piece: string) => string {
  let start: string | undefined = ''
  return (piece) => {
    if (start === undefined) return piece
    start += piece
    const text = start.trimStart()
    if ('<think>'.startsWith(text.slice(0, 7)) && !text.includes('</think>')) return ''
    start = undefined
    return text.replace(/^<think>.*?<\/think>\s*/s, '')
  }
}

/** The answer, piece by piece. Leaving the loop ends the request, and so the work of the model. */
export async function* answer(
  address: ModelAddress,
  turns: readonly Turn[],
  { signal, ...patience }: Partial<Patience> & { signal?: AbortSignal } = {},
): AsyncGenerator<string> {
  const { firstMs, nextMs } = { ...usualPatience, ...patience }
  const life = new AbortController()
  const stop = () => life.abort(signal?.reason)
  const leave = await address.enter?.()
  if (signal?.aborted) leave?.()
  signal?.throwIfAborted()
  address.onUse?.(turns.reduce((sum, { content }) => sum + content.length, 0))
  signal?.addEventListener('abort', stop)
  const tooSlow = () => life.abort(new ModelError('slow', 'The model fell silent'))
  let timer = setTimeout(tooSlow, firstMs)
  const speech = withoutThoughts()
  try {
    const response = await request(address, '/chat/completions', {
      headers: { 'content-type': 'application/json', ...keyOf(address) },
      body: JSON.stringify({ model: address.model, messages: turns, stream: true }),
      signal: life.signal,
    })
    for await (const event of response.body ? readEvents(response.body) : []) {
      if (event === '[DONE]') return
      const { choices, error } = JSON.parse(event)
      if (error) throw new ModelError('broken', `The model gave up: ${error.code ?? error.type ?? 'no reason'}`)
      clearTimeout(timer)
      timer = setTimeout(tooSlow, nextMs)
      const said = choices?.[0]?.delta?.content ?? ''
      address.onUse?.(said.length)
      const piece = speech(said)
      if (piece) yield piece
      if (choices?.[0]?.finish_reason) return
    }
    throw new ModelError('broken', 'The answer broke off') // a part of it must not pass for the whole
  } catch (error) {
    if (life.signal.aborted) throw life.signal.reason
    if (error instanceof ModelError) throw error
    throw new ModelError('broken', `Unreadable answer: ${(error as Error).name}`)
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', stop)
    life.abort()
    leave?.()
  }
}

/** The answer as a whole. */
export async function ask(address: ModelAddress, system: string, question: string, patience?: Partial<Patience>) {
  let text = ''
  const turns: readonly Turn[] = [
    { role: 'system', content: system },
    { role: 'user', content: question },
  ]
  for await (const piece of answer(address, turns, patience)) text += piece
  return text.trim()
}

/** What is said in a recording. Servers time its words, or only its segments. */
export interface Transcript {
  readonly text: string
  readonly segments?: readonly { readonly start: number; readonly end: number; readonly text: string }[]
  readonly words?: readonly { readonly start: number; readonly end: number; readonly word: string }[]
}

const longestRecordingMs = 600_000

/** @param name with the ending that tells the server the format. */
export async function transcribe(
  address: ModelAddress,
  recording: Blob,
  name: string,
  life?: AbortSignal,
): Promise<Transcript> {
  const form = new FormData()
  form.set('file', recording, name)
  form.set('model', address.model)
  form.set('language', 'en')
  form.set('response_format', 'verbose_json')
  for (const detail of ['segment', 'word']) form.append('timestamp_granularities[]', detail)
  const patience = AbortSignal.timeout(longestRecordingMs)
  const signal = life ? AbortSignal.any([life, patience]) : patience
  address.onUse?.(0.1)
  const response = await request(address, '/audio/transcriptions', { headers: keyOf(address), body: form, signal })
  const transcript: Transcript = await response.json()
  address.onUse?.((transcript.segments?.at(-1)?.end ?? transcript.words?.at(-1)?.end ?? 0) / 60)
  return transcript
}
