/*
 * Tests the backend from outside, over real HTTP connections and sockets. A small app folder is
 * written once and shared, while each test gets a newly started backend, which is closed after it.
 * `signIn` fetches a token, `ask` sends a request to the API and gives back the parsed envelope,
 * and plain `fetch`, `request` or `connect` serve where headers, raw paths or timing matter. The
 * later groups also test the backend's own tools for tests: `received`, `behave`, `send` and
 * `dropSockets`.
 */
import { createHash, randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout } from 'node:timers/promises'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { ask, readUser, signIn } from './ask'
import { type Backend, startBackend } from './server'
import type { Leave } from './Uploads'

/**
 * The app lies one level below this folder, so `outside.txt` is a real file just beyond what the
 * backend may serve. Without it, the tests of escaping paths would get their 404 for a file that
 * doesn't exist.
 */
const folder = mkdtempSync(join(tmpdir(), 'tavrino-test-'))
const app = join(folder, 'app')
let backend: Backend

beforeAll(() => {
  mkdirSync(join(app, 'assets/audio'), { recursive: true })
  writeFileSync(join(app, 'index.html'), '<title>Tavrino</title>')
  writeFileSync(join(app, '.sources'), 'secret')
  // The eight characters after the first hyphen stand for a content hash, here with a hyphen and
  // an underscore of its own. The 2000 repetitive bytes give the compression something to do.
  writeFileSync(join(app, 'assets/main-Ab3_x-9Z.js'), `${'1;'.repeat(1000)}`)
  // Each byte is the digit of its own offset, so the expected text of a range can be read off:
  // bytes 2 to 4 are "234".
  writeFileSync(join(app, 'assets/audio/tone.mp3'), '0123456789')
  writeFileSync(join(folder, 'outside.txt'), 'secret')
})
beforeEach(async () => {
  // What a test changes with `behave` and doesn't undo ends with its backend, so the tests don't
  // depend on their order.
  backend = await startBackend({ app })
})
afterEach(() => backend.close())
afterAll(() => rmSync(folder, { recursive: true }))

describe('accounts', () => {
  test('gives a device the same account again, also after a restart', async () => {
    // Both backends get the same data folder; what the second one knows of the account, it must
    // have read from there.
    const options = { app, folder: join(folder, 'data') }
    const before = await startBackend(options)
    const token = await signIn(before)
    const { supabaseToken: _, ...account } = await readUser(before, token) // a session is new each time
    await before.close()

    const after = await startBackend(options)
    expect(await readUser(after, token)).toMatchObject(account)
    // Signing in anew from the same device must lead to the old account too, not just the old
    // token. Another device then gets a different one.
    expect(await ask(after, 'POST', '/v1/user/deviceLogin')).toMatchObject({ code: 200, result: { user: account } })
    expect(await readUser(after, await signIn(after, 'device-2'))).not.toMatchObject({ id: account.id })
    await after.close()
  })

  test('answers also who asks while it starts', async () => {
    // Starting and closing a backend first yields a port that was free a moment ago, so the
    // address is known before the second start.
    const { url, close } = await startBackend()
    await close()
    // Not awaited on purpose: the question must be under way while the backend is still starting.
    const starting = startBackend({ port: Number(new URL(url).port) })
    // A refused connection rejects the `fetch`, which then asks again until something listens. The
    // first answer heard must already be a proper one, not an error of a half-started backend.
    const askUntilHeard = (): Promise<Response> => fetch(`${url}/api/ping`).catch(askUntilHeard)
    const [answer, started] = await Promise.all([askUntilHeard(), starting])
    expect(answer.status).toBe(200)
    await started.close()
  })

  test('refuses an unknown and an expired token', async () => {
    const token = await signIn(backend)
    expect(await ask(backend, 'GET', '/v2/user/info', { token: 'x' })).toMatchObject({ code: 401 })
    // Shows that the token worked before, so the 401 below comes from the expiry and not from a
    // bad token.
    expect(await readUser(backend, token)).toMatchObject({ id: expect.any(String) })
    await backend.expireSessions()
    expect(await ask(backend, 'GET', '/v2/user/info', { token })).toMatchObject({ code: 401 })
  })

  test('refuses a request whose signature is wrong', async () => {
    // Keeps the expected warning out of the test's output and lets it be checked below.
    const warning = vi.spyOn(console, 'warn').mockReturnValue()
    const response = await fetch(`${backend.url}/api/v5/app/config`, { headers: { signature: '0'.repeat(32) } })
    expect(await response.json()).toMatchObject({ code: 403, result: null })
    expect(warning).toHaveBeenCalledWith('GET /api/v5/app/config: the signature is missing or wrong')
    warning.mockRestore()
  })
})

test('who announces much and sends nothing takes no room from others in the same network', async () => {
  // Both the strangers and the learner send this header, so the backend counts them to the same
  // network.
  const network = { 'x-forwarded-for': '192.0.2.7' }
  const [token, { port }] = [await signIn(backend, 'phone at school'), new URL(backend.url)]
  for (const path of ['/api/v1/x', '/upload/part']) {
    // Announces 60 GB. `flushHeaders` sends the head without any body, so the response awaited
    // below must come from the announcement alone.
    const stranger = request({ port, path, method: 'POST', headers: { ...network, 'content-length': 60e9 } })
    // Node throws an `error` event that has no listener, and breaking off such a request can cause
    // one.
    stranger.on('error', () => {}).flushHeaders()
    await once(stranger, 'response')
    stranger.destroy()
  }
  // An ordinary photo must still find room after both strangers, so neither may leave its
  // announced 60 GB counted against the network.
  const form = new FormData()
  form.set('file', new File([randomBytes(200_000)], 'photo.jpg'))
  expect(await ask(backend, 'POST', '/v1/upload', { form, token, headers: network })).toMatchObject({ code: 200 })
})

/**
 * One complete form field with an empty value. 101 of them make just a few kilobytes, so the
 * refusal must come from their number and not from their size.
 */
const field = '--x\r\ncontent-disposition: form-data; name="a"\r\n\r\n\r\n'
test.each([
  ['values', 'application/x-www-form-urlencoded', 'a&'.repeat(1_000_000)],
  ['fields', 'multipart/form-data; boundary=x', `${field.repeat(101)}--x--`],
])('doesn’t read a form of countless %s, for which all others would wait', async (_, type, body) => {
  const answer = await fetch(`${backend.url}/api/v1/x`, { method: 'POST', headers: { 'content-type': type }, body })
  expect(await answer.json()).toMatchObject({ code: 413 })
})

test('tells on a slow line, too, that something is too large: browsers read no answer before they have sent all', async () => {
  const { port, host } = new URL(backend.url)
  // A raw socket lets the test set the pace: ten pieces of 300,000 bytes, one every 100 ms, make
  // up the announced 3,000,000. An answer followed by a hasty hang-up would be lost before the
  // last piece is sent.
  const phone = connect(Number(port), 'localhost').on('error', () => {})
  phone.write(`POST /api/v1/x HTTP/1.1\r\nhost: ${host}\r\nconnection: close\r\ncontent-length: 3000000\r\n\r\n`)
  for (let sent = 0; sent < 3_000_000; sent += 300_000) {
    await setTimeout(100)
    phone.write(Buffer.alloc(300_000))
  }
  // `text` reads until the connection ends, which is why the request asks for `connection: close`.
  expect(await text(phone)).toContain('"code":413')
})

test('keeps an upload once and gives it back, but never as a part of the app', async () => {
  const token = await signIn(backend)
  const upload = (name: string) => {
    const form = new FormData()
    form.append('file', new File(['<script>1</script>'], name))
    return ask(backend, 'POST', '/v1/upload?fileType=file', { form, token })
  }
  const { result: address } = await upload('/note.html')
  // The same content under another name gets the same address, and `.HTML` counts as `.html`. The
  // address depends on content and ending, not on the rest of the name.
  expect((await upload('other.HTML')).result).toBe(address)
  const response = await fetch(address as string)
  expect(await response.text()).toBe('<script>1</script>')
  // An uploaded page could contain scripts. `sandbox` keeps them from running with the rights of
  // the app's origin, and `attachment` makes browsers download the page instead of showing it.
  expect(response.headers.get('content-security-policy')).toBe('sandbox')
  expect(response.headers.get('content-disposition')).toBe('attachment')

  // The stored name is the content's hash in 64 hexadecimal digits with the ending, so the hash
  // for the next question can be cut out of the address.
  const hash = /([0-9a-f]{64})\.html$/.exec(address as string)?.[1] ?? ''
  const form = { type: 'test', fileExt: 'html', hash }
  expect((await ask(backend, 'POST', '/v1/app/upload/credential', { form, token })).result).toMatchObject({
    exists: true,
    publicUrl: address,
  })
  // Also for the type `test`, nobody gets an answer without an account.
  expect(await ask(backend, 'POST', '/v1/app/upload/credential', { form })).toMatchObject({ code: 401 })
})

test('a phone that asks once more to join its parts, since it lost the network, gets the whole file', async () => {
  const token = await signIn(backend)
  // Random content can't be stored already, so the answer below brings a credential and not
  // `exists: true`.
  const content = randomBytes(3_000_000)
  const form = { type: 'video', fileExt: 'mp4', hash: createHash('sha256').update(content).digest('hex') }
  const { result } = await ask(backend, 'POST', '/v1/app/upload/credential', { form, token })
  const { key, token: leave, expires } = (result as { credential: Leave }).credential
  const send = (path: string, body?: Uint8Array<ArrayBuffer>) => {
    const headers = { 'x-upload-key': key, 'x-upload-token': leave, 'x-upload-expires': String(expires) }
    return fetch(`${backend.url}/upload/${path}`, { method: 'POST', headers, body })
  }
  // The upload's id is the size of a part. Part 2, for example, holds the bytes from 1,000,000 up
  // to, but not including, 2,000,000.
  for (const number of [1, 2, 3])
    await send(`part?uploadId=1000000&partNumber=${number}`, content.subarray((number - 1) * 1e6, number * 1e6))
  const complete = () => send('complete?uploadId=1000000&partCount=3')
  // Two requests to join run at the same time, and a third comes when the file is finished. All
  // must succeed, for a phone that lost the first answer can't know how far the backend got.
  const answers = [...(await Promise.all([complete(), complete()])), await complete()]
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200])
  const stored = await fetch(`${backend.url}/assets-host/uploads/${key}`)
  expect(content.equals(Buffer.from(await stored.arrayBuffer()))).toBe(true)
})

describe('files', () => {
  const get = (path: string, headers: Record<string, string> = {}) => fetch(backend.url + path, { headers })

  // The file has 10 bytes, numbered 0 to 9. An end beyond it is cut, so 8-99 becomes 8-9, while a
  // start at 10 lies outside and gives 416. Several ranges at once are answered with the whole
  // file and status 200.
  test.each([
    ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
    ['bytes=7-', 206, '789', 'bytes 7-9/10'],
    ['bytes=-2', 206, '89', 'bytes 8-9/10'],
    ['bytes=8-99', 206, '89', 'bytes 8-9/10'],
    ['bytes=10-', 416, '', 'bytes */10'],
    ['bytes=0-1,4-5', 200, '0123456789', null],
  ])('answers the range %s with %i', async (range, status, text, contentRange) => {
    const response = await get('/assets/audio/tone.mp3', { range })
    expect([response.status, await response.text(), response.headers.get('content-range')]).toEqual([
      status,
      text,
      contentRange,
    ])
  })

  test('goes on with a download only while the file is the same', async () => {
    const etag = (await get('/assets/audio/tone.mp3')).headers.get('etag') ?? ''
    // With a matching tag the rest is sent; with another tag the whole file, since new bytes
    // joined to an old beginning would make a broken file.
    const rest = (condition: string) => get('/assets/audio/tone.mp3', { range: 'bytes=8-', 'if-range': condition })
    expect((await rest(etag)).status).toBe(206)
    expect((await rest('"other"')).status).toBe(200)
    expect((await get('/assets/audio/tone.mp3', { 'if-none-match': etag })).status).toBe(304)
  })

  test('lets browsers keep what is named by its content, and compresses it', async () => {
    const script = await get('/assets/main-Ab3_x-9Z.js')
    expect(script.headers.get('cache-control')).toContain('immutable')
    expect(script.headers.get('content-encoding')).toBe('gzip')
    const tag = script.headers.get('etag') ?? ''
    expect((await get('/assets/main-Ab3_x-9Z.js', { 'if-none-match': tag })).status).toBe(304)
    // The page itself keeps its address when the app changes, so browsers must ask for it again
    // each time. A kept old page would go on naming old scripts.
    expect((await get('/')).headers.get('cache-control')).toBe('no-cache')
  })

  test('gives every page address the same page, and a missing file none', async () => {
    expect(await (await get('/wordInfo/hello')).text()).toBe('<title>Tavrino</title>')
    // With the page in place of a missing script, a browser would get HTML where it expects code.
    expect((await get('/assets/gone-12345678.js')).status).toBe(404)
  })

  // A hidden file, two paths that climb out of the app folder through an encoded slash, and a byte
  // that is no valid UTF-8, which makes `decodeURIComponent` throw. All must look like files that
  // don't exist.
  test.each(['/.sources', '/..%2foutside.txt', '/assets/..%2f..%2foutside.txt', '/%ff.txt'])(
    'keeps %s to itself',
    async (path) => {
      // `fetch` would tidy the address up.
      const question = request(backend.url, { path }).end()
      const [answer] = await once(question, 'response')
      // Throws the body away. An unread one would hold the connection open.
      answer.resume()
      expect(answer.statusCode).toBe(404)
    },
  )
})

describe('on request of a test', () => {
  const status = () => ask(backend, 'GET', '/v1/app/recordAppStatus?status=1')

  test('tells what it received', async () => {
    await status()
    await signIn(backend)
    expect(backend.received('/v1/app/recordAppStatus')).toMatchObject([
      { method: 'GET', query: { status: '1' }, headers: { 'device-id': 'device-1' } },
    ])
    // The sign-in is the one POST so far; the status before it was a GET, so the method in the
    // pattern counts.
    expect(backend.received('POST /api/*')).toHaveLength(1)
  })

  test('refuses, answers differently and gets back to normal', async () => {
    // `behave` returns the function that takes the change back.
    const normal = backend.behave('/v1/app/recordAppStatus', { code: 500, message: 'Busy' })
    expect(await status()).toEqual({ code: 500, message: 'Busy', result: null })
    // Lies over the first change for one request. After that the 500 shows again, and `normal()`
    // removes that as well.
    backend.behave('/v1/app/recordAppStatus', { result: [1], times: 1 })
    expect(await status()).toMatchObject({ code: 200, result: [1] })
    expect(await status()).toMatchObject({ code: 500 })
    normal()
    expect(await status()).toEqual({ code: 200, message: null, result: null })

    backend.behave('/v1/user/deviceLogin', { change: (usual) => ({ ...usual, token: 'other' }) })
    expect(await signIn(backend)).toBe('other')
  })

  test('slows one host down', async () => {
    // An endless delay for one host name. The same backend must go on answering under its other
    // name, `localhost`.
    const repair = backend.behave('/ping', { host: '127.0.0.1', delayMs: Infinity })
    const answered: string[] = []
    const ping = async (url: string, signal?: AbortSignal) => {
      await fetch(`${url}/api/ping`, { signal })
      answered.push(url)
    }
    const slow = backend.url.replace('localhost', '127.0.0.1')
    const patience = new AbortController()
    const waiting = ping(slow, patience.signal)
    await ping(backend.url)
    await ping(backend.url)
    expect(answered).toEqual([backend.url, backend.url])
    // The delayed request would never end by itself, so the test gives it up and then expects its
    // rejection.
    patience.abort()
    await expect(waiting).rejects.toThrow()
    repair()
    await ping(slow)
  })

  test('breaks the connection in the middle of a file', async () => {
    backend.behave('/assets/audio/*', { breakAfter: 4 })
    const response = await fetch(`${backend.url}/assets/audio/tone.mp3`)
    // The head still promises all 10 bytes, so the client can tell that the 4 it got are not the
    // whole file: the second read fails instead of ending quietly.
    expect(response.headers.get('content-length')).toBe('10')
    const reader = (response.body as ReadableStream<Uint8Array>).getReader()
    expect(new TextDecoder().decode((await reader.read()).value)).toBe('0123')
    await expect(reader.read()).rejects.toThrow()

    // With no bytes let through at all, `fetch` itself fails, not the reading after it.
    backend.behave('/assets/audio/*', { breakAfter: 0 })
    await expect(fetch(`${backend.url}/assets/audio/tone.mp3`)).rejects.toThrow()
  })
})

describe('the chat socket', () => {
  // Within this group, this hides the `connect` of `node:net`. Browsers can't set headers on a
  // WebSocket, so they travel as a second subprotocol, in base64url because a protocol name may
  // hold no slash or equals sign. A refused handshake rejects at `once`, which turns the socket's
  // `error` event into a rejection.
  async function connect(token: string) {
    const headers = Buffer.from(JSON.stringify({ token, Model: 'Pixel' })).toString('base64url')
    const socket = new WebSocket(`${backend.url.replace('http', 'ws')}/ws`, ['app', `h.${headers}`])
    await once(socket, 'open')
    return socket
  }
  async function say(socket: WebSocket, packet: object) {
    socket.send(JSON.stringify(packet))
    // Takes the next message, whichever it is, so packets must be sent one after the other.
    const [data] = await once(socket, 'message')
    return JSON.parse(String(data))
  }
  const message = { requestId: 'r1', type: 'message', token: null, timestamp: 1, dataBody: { content: 'Hi' } }

  test('answers packets under their id, and errors inside the body', async () => {
    const socket = await connect(await signIn(backend))
    // The backend must choose the plain protocol and not echo the one that carries the token.
    expect(socket.protocol).toBe('app')
    expect(await say(socket, message)).toMatchObject({ requestId: 'r1', type: 'message', dataBody: { content: 'Hi' } })
    // Sent as `Model`, found as `model`: header names from the protocol are lowercased like those
    // of HTTP.
    expect(backend.received('ws:message')).toMatchObject([{ headers: { model: 'Pixel' }, body: message }])
    backend.behave('ws:message', { code: 400, message: 'Blocked' })
    expect((await say(socket, message)).dataBody).toEqual({ errorCode: 400, errorMessage: 'Blocked' })

    // An unknown token doesn't stop the handshake. The refusal comes with the answer to the first
    // packet.
    const stranger = await connect('x')
    expect((await say(stranger, { ...message, type: 'ack' })).dataBody).toMatchObject({ errorCode: 401 })
  })

  // The second is a function that every object has: it would answer with all that the backend's own parts know.
  test.each(['call', 'constructor'])('has no answer to a packet of the unknown type "%s"', async (type) => {
    const socket = await connect(await signIn(backend))
    const error = { errorCode: 404, errorMessage: `No answer to "${type}".` }
    expect((await say(socket, { ...message, type })).dataBody).toEqual(error)
  })

  test('speaks first and breaks off when told to', async () => {
    const socket = await connect(await signIn(backend))
    // Listens before anything is sent, since an event that comes before its listener is lost. The
    // same holds for `close` below.
    const heard = once(socket, 'message')
    backend.send({ type: 'message', dataBody: { content: 'Hello' } })
    expect(JSON.parse(String((await heard)[0]))).toMatchObject({ requestId: null, dataBody: { content: 'Hello' } })
    const closed = once(socket, 'close')
    backend.dropSockets()
    await closed
    // Refuses the handshake itself. The library names the status in its error, which is where the
    // expected "503" comes from.
    backend.behave('/ws', { status: 503 })
    await expect(connect('x')).rejects.toThrow('503')
  })
})
