/*
 * Runs the client against a real HTTP server on this machine, which answers well, badly or never.
 * The model name in a request picks the behaviour, so a test chooses its case just by the address
 * it passes. The tests share one server and one counter of closed responses, so a test compares
 * that counter with its earlier value.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { answer, type ModelError, transcribe } from './modelServer'

const piece = (content: string) =>
  `data: ${JSON.stringify({ choices: [{ delta: { content }, finish_reason: null }] })}\n\n`
const end = 'data: [DONE]\n\n'

/** How the stand-in behaves, by the name of the model that it is asked for. */
const behaviours: Record<string, (response: ServerResponse, body: string) => Promise<void> | void> = {
  async good(response) {
    const bytes = Buffer.from(`: hello\n\n${piece('“Bank” is ')}${piece('银行')}${piece('.')}${end}`)
    // The first “ takes bytes 48 to 50 and a cut falls at 49, so the client has to keep half a
    // letter until the next part comes.
    for (let at = 0; at < bytes.length; at += 7) {
      response.write(bytes.subarray(at, at + 7)) // letters and lines break anywhere
      await wait(1)
    }
    response.end()
  },
  // The tag itself is split between pieces. The "<b" at the end must survive, because only a
  // thought at the beginning is cut out.
  thinking: (response) =>
    void response.end(`${piece('<th')}${piece('ink>A bank? Hm.</thi')}${piece('nk>\n\nA place')}${piece(' <b')}${end}`),
  crlf: (response) => void response.end(`${piece('Hi')}${end}`.replaceAll('\n', '\r\n')),
  short: (response) => void response.end(piece('Half an ans')),
  inside: (response) => void response.end(`${piece('I')}data: {"error":{"code":"context_length_exceeded"}}\n\n`),
  // Never ends the response, so only the client's patience or its abort signal can finish the
  // request.
  silent: (response) => void response.write(piece('Let me think')),
  key: (response) =>
    void response.writeHead(401).end('{"error":{"message":"Incorrect API key provided: secret-123."}}'),
  full: (response) => void response.writeHead(503).end('{"error":{"message":"Loading model"}}'),
  hear(response, body) {
    const isRight = /name="file"; filename="voice.m4a"/.test(body) && /verbose_json/.test(body)
    const segments = [{ start: 0.3, end: 1.1, text: 'Hello there.' }]
    response.end(JSON.stringify(isRight ? { text: 'Hello there.', segments } : {}))
  },
}

let left = 0
const server = createServer(async (request: IncomingMessage, response) => {
  // Fires after a finished response as well as after a broken connection.
  response.on('close', () => left++)
  let body = ''
  for await (const part of request) body += part.toString('latin1')
  // A chat request names its model in JSON, a recording in a form field.
  const model = /"model":"(\w+)"/.exec(body)?.[1] ?? /name="model"\r\n\r\n(\w+)/.exec(body)?.[1] ?? ''
  await behaviours[model]?.(response, body)
})
// Port 0 lets the system choose a free one, so the address can be read only after this.
beforeAll(() => new Promise<void>((done) => server.listen(0, '127.0.0.1', done)))
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

const at = (model: string) => ({
  url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`,
  model,
  key: 'secret-123',
})
const question = [{ role: 'user', content: 'What is a bank?' }] as const
async function read(model: string, options = {}) {
  let text = ''
  for await (const part of answer(at(model), question, options)) text += part
  return text
}

test('joins an answer that arrives in pieces, without what the model thinks first', async () => {
  expect(await read('good')).toBe('“Bank” is 银行.')
  expect(await read('crlf')).toBe('Hi')
  expect(await read('thinking')).toBe('A place <b')
})

test.each([
  ['short', 'broken'],
  ['inside', 'broken'],
  ['silent', 'slow'],
  ['key', 'refused'],
  ['full', 'busy'],
])('an answer that is "%s" is called %s, and the key stays secret', async (model, kind) => {
  // An answer that succeeds becomes a string, which has no kind, and so fails the next line.
  const error: ModelError = await read(model, { nextMs: 50 }).then(String, (error) => error)
  expect(error.kind).toBe(kind)
  expect(`${error.stack} ${JSON.stringify(error)}`).not.toContain('secret')
})

test('tells that nobody answers', async () => {
  // Nothing is sent until the first call of next, as this is a generator.
  const nobody = answer({ url: 'http://127.0.0.1:9/v1', model: 'x' }, question)
  await expect(nobody.next()).rejects.toMatchObject({ kind: 'unreached' })
})

test('ends the work of the model when the learner asks something else', async () => {
  const before = left
  const life = new AbortController()
  const pieces = answer(at('silent'), question, { signal: life.signal })
  expect((await pieces.next()).value).toBe('Let me think')
  life.abort(new Error('A newer question'))
  await expect(pieces.next()).rejects.toThrow('newer')
  // The server notices the closed connection a little later, hence the polling.
  await expect.poll(() => left).toBeGreaterThan(before)
})

test('hears a recording', async () => {
  const { segments } = await transcribe(at('hear'), new Blob(['sound']), 'voice.m4a')
  expect(segments?.[0]?.end).toBe(1.1)
})
