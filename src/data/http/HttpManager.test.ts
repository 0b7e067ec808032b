/*
 * Drives the client with its real signing and failure notices over real sockets, against two small
 * servers on this machine. A test sets answer, the handler that both servers share, calls the
 * client that start() builds, and looks at the result, the toasts and the requests in received.
 * Time limits run on a fake clock while the network runs in real time, so a request must have got
 * far enough before a test moves the clock. The shared answer and received are reset before each
 * test.
 */
import { createHash } from 'node:crypto'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { string } from 'valibot'
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { appLogger } from '#/base/log'
import { settings } from '#/base/settings'
import { FakeHosts } from '#/data/network/Hosts'
import { fillPlaceholders } from '#/i18n/sprintf'
import { ApiRequests } from './ApiRequests'
import { FailureNotices } from './FailureNotices'
import { HttpManager } from './HttpManager'
import { NetworkAPIHeader } from './NetworkAPIHeader'
import type { Upload } from './sendWithProgress'

type Answer = (request: IncomingMessage, response: ServerResponse, body: string) => void

/** Two servers on this machine: the API and one that holds files. */
const servers = { api: '', files: '' }
const listening: Server[] = []
let answer: Answer
let received: { request: IncomingMessage; body: string }[]

/**
 * Port 0 lets the system choose a free port. A different port is enough for ApiRequests to treat
 * the second server as foreign.
 */
async function listen(): Promise<string> {
  const server = createServer(async (request, response) => {
    let body = ''
    for await (const piece of request) body += piece
    received.push({ request, body })
    answer(request, response, body)
  })
  listening.push(server)
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}
beforeAll(async () => {
  servers.api = await listen()
  servers.files = await listen()
})
afterAll(() => {
  // close() by itself leaves connections with an unfinished answer open, and some tests never
  // finish theirs.
  for (const server of listening) server.close().closeAllConnections()
})

/**
 * The HTTP status is 200 whatever the value says: a refusal such as { code: 401 } travels in the
 * envelope.
 */
const json =
  (value: unknown): Answer =>
  (_, response) =>
    response.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(value))

/**
 * The defaults are evaluated at each call, so servers.api is read after beforeAll has filled it
 * in.
 */
function start({
  network = 'wifi',
  baseUrl = `${servers.api}/api`,
  upload = (url: URL, { headers, body, signal }: Upload) => fetch(url, { method: 'POST', headers, body, signal }),
} = {}) {
  const clock = new FakeClock()
  const toasts: string[] = []
  // ApiRequests and FailureNotices hold this very object, so a test can replace the token or a
  // method in the middle of a request.
  const session = {
    token: 'the token' as string | null,
    bearer: async () => 'the bearer',
    signIn: async () => {},
    logout: async () => {},
  }
  // The model has characters that a header can't carry as they are, so they must arrive
  // percent-encoded. The user agent has to equal what fetch sends by itself, since it is signed
  // and then removed.
  const header = new NetworkAPIHeader(
    () => ({
      version: '1.18.0',
      packageName: 'app.tavrino',
      platform: 'Android',
      platformVersion: '36',
      model: '手机 7',
      deviceId: 'the device',
      timeZone: { name: 'Asia/Shanghai', offset: '+08:00' },
      userAgent: 'node', // as Node's fetch calls itself
      requestLocale: null,
      dbLanguage: 'zh_CN',
      pronunciationMode: 'female',
      country: 'CN',
    }),
    clock,
  )
  const notices = new FailureNotices(
    session,
    { state: { sprintf: (key, ...values) => fillPlaceholders(key, values) } },
    (message) => toasts.push(message),
  )
  const addresses = { baseUrl, bffBaseUrl: `${servers.api}/bff` }
  const http = new HttpManager(
    new ApiRequests(addresses, header, session),
    notices,
    { network },
    clock,
    new FakeHosts(clock),
    {
      fetch: (url, init) => fetch(url, init),
      upload,
    },
  )
  return { http, clock, toasts, session }
}

beforeEach(() => {
  received = []
  answer = json({ code: 200, result: 'fine' })
})

const disconnected = 'Network is disconnected, please check your current network status'
const abnormal = 'Network is abnormal, please check your current network configuration'
const serverException = 'Server exception, please try again later'

describe('a request', () => {
  /** What the server makes of what arrived. */
  function expectedSignature({ request, body }: (typeof received)[number]) {
    // Rebuilt from the headers that arrived, an absent one counting as empty. The order of the
    // names is part of the signed text. Each line ends in a newline and one more follows, so an
    // empty line stands before the body.
    const names = ['App-Version', 'Authorization', 'Device-Id', 'Model', 'Platform', 'Platform-Version', 'Timestamp']
    const lines = [...names, 'User-Agent'].map((name) => `${name}:${request.headers[name.toLowerCase()] ?? ''}\n`)
    const payload = `${request.url}\n${lines.join('')}\n${body}\n${settings.TAVRINO_SIGNING_SECRET}`
    return createHash('md5').update(payload).digest('hex')
  }

  test('carries a signature over what really arrives', async () => {
    const { http } = start()
    await http.get('/v1/words', { params: { q: "it's 你好 ~*", page: 2, none: undefined } })
    await http.post('/v1/form', { params: { t: ['', 'a b', ''], empty: null, list: [], yes: true } })
    await http.postJson('/v1/json', { params: { b: 1, a: ['二'] } })
    await http.request(`${servers.api}/bff/api/v1/notifications/7/read`, { method: 'PUT' })

    // Parameters of get go into the query, those of post into a form. undefined and an empty list
    // vanish, null leaves an empty value, and a list repeats its key: ['', 'a b', ''] becomes
    // t=&t=a+b&t=. URLSearchParams would treat ~ and * the other way round, escaping the first
    // alone.
    expect(received.map(({ request, body }) => [request.method, request.url, body])).toEqual([
      ['GET', '/api/v1/words?q=it%27s+%E4%BD%A0%E5%A5%BD+~%2A&page=2', ''],
      ['POST', '/api/v1/form', 't=&t=a+b&t=&empty=&yes=true'],
      ['POST', '/api/v1/json', '{"b":1,"a":["二"]}'],
      ['PUT', '/bff/api/v1/notifications/7/read', ''],
    ])
    for (const one of received) expect(one.request.headers.signature).toBe(expectedSignature(one))
    expect(received.map(({ request }) => request.headers.authorization)).toEqual([
      ...[undefined, undefined, undefined],
      'Bearer the bearer',
    ])
    expect(received[0]?.request.headers).toMatchObject({
      token: 'the token',
      'app-version': '1.18.0',
      platform: 'Android',
      'platform-version': '36',
      model: '%E6%89%8B%E6%9C%BA 7',
      'device-id': 'the device',
      'bundle-id': 'app.tavrino',
      timezone: 'Asia/Shanghai',
      'timezone-offset': '+08:00',
      timestamp: String(Date.UTC(2027, 0, 1)),
      'accept-language': '',
      'dict-language': 'zh_CN',
      gender: 'female',
      pushtagid: '',
      country: 'CN',
      'release-channel': settings.TAVRINO_RELEASE_CHANNEL,
    })
  })

  test('with files signs its texts, sorted by name', async () => {
    const { http } = start()
    const form = new FormData()
    form.append('b', '2')
    form.append('file', new Blob(['sound']), 'a.mp3')
    form.append('a', 'an old one')
    form.append('a', '1\n')
    expect(await http.uploadFile('/v1/upload', string(), form)).toEqual({ ok: true, value: 'fine' })

    const [upload] = received
    expect(upload?.request.url).toBe('/api/v1/upload?fileType=file')
    expect(upload?.body).toContain('filename="a.mp3"')
    // The file is left out of the signed text, the later of the two fields named a wins, and its
    // bare newline counts as the CRLF that multipart encoding makes of it.
    expect(upload?.request.headers.signature).toBe(upload && expectedSignature({ ...upload, body: 'a=1\r\n&b=2' }))
  })

  test('tells a foreign host nothing of the learner', async () => {
    answer = (_, response) => response.end('x'.repeat(100))
    const { http } = start()
    await http.downloadFile(`${servers.files}/a.mp3`, async (body) => void (await new Response(body).text()))
    await http.open(`${servers.files}/a.mp3`)
    for (const { request } of received)
      for (const name of ['token', 'device-id', 'signature', 'authorization', 'timestamp'])
        expect(request.headers).not.toHaveProperty(name)
    // Without this count the loop would pass even if nothing had arrived.
    expect(received).toHaveLength(2)
  })

  test('leaves no secret in the log', async () => {
    answer = json({
      code: 200,
      result: { token: 'fresh-token', user: { supabaseSession: 'backend-session', id: 'u7' } },
    })
    const { http } = start()
    const secrets = { password: 'pass-word', code: '493817' }
    await http.post('/v1/user/emailLogin', { params: { email: 'a@b.c', ...secrets } })
    await http.postJson('/v1/json', { params: { deep: [secrets] }, headers: { Authorization: 'Bearer mine' } })
    await http.get('/v1/x?sig=signed-address', { params: secrets })

    const text = appLogger.history.map((entry) => entry.text).join('\n')
    // These must appear, or an empty log would pass. A code is hidden as a parameter, 493817, but
    // kept as the number of an answer, 200.
    expect(text).toContain('u7')
    expect(text).toContain('"code": 200')
    const hidden = [
      ...['pass-word', '493817', 'fresh-token', 'backend-session', 'Bearer', 'signed-address'],
      ...['the token', 'the device', settings.TAVRINO_SIGNING_SECRET],
    ]
    for (const secret of hidden) expect(text).not.toContain(secret)
  })
})

describe('an answer', () => {
  const status =
    (code: number, text: string): Answer =>
    (_, response) =>
      response.writeHead(code, text, { 'x-trace-id': 'trace 1', 'x-request-id': 'request 1' }).end()
  const page: Answer = (_, response) =>
    response.writeHead(200, { 'content-type': 'text/html' }).end('<p>Wi-Fi login</p>')

  // An envelope's code is passed on as it is. Without one the code is -2, but the toast may still
  // go by the HTTP status: 500 gives the server text, while a login page with status 200 gives the
  // text of -2. The code 204 stays, and userText gives 201 to 299 the text of 500.
  test.each<[string, Answer, object, string[]]>([
    ['with a result', json({ code: 200, result: [1] }), { code: 200, result: [1] }, []],
    ['with a refusal', json({ code: 1005, message: 'Taken' }), { code: 1005, failureKind: 'badResponse' }, ['Taken']],
    ['with a refusal that says no more', json({ code: 403 }), { code: 403 }, [serverException]],
    [
      'with an error status',
      status(500, 'Broken'),
      { code: -2, httpStatusCode: 500, requestId: 'request 1' },
      [serverException],
    ],
    ['without a body', status(204, 'Nothing'), { code: 204, failureKind: 'badResponse' }, [serverException]],
    ['that is no answer of the API', json({ words: [] }), { code: -2, failureKind: 'unknown' }, [abnormal]],
    ['of a network that wants a login', page, { code: -2, failureKind: 'unknown' }, [abnormal]],
  ])('%s', async (_, given, result, toasts) => {
    answer = given
    const { http, toasts: shown } = start()
    expect(await http.get('/v1/x')).toMatchObject({ ...result, hasHttpResponse: true })
    expect(shown).toEqual(toasts)
  })

  test('counts as it is where the caller expects no envelope', async () => {
    answer = json({ words: [] })
    expect(await start().http.postJson('/v1/x', { expectWrappedResponse: false })).toMatchObject({
      code: 200,
      result: { words: [] },
    })
    answer = page
    expect(await start().http.postJson('/v1/x', { expectWrappedResponse: false })).toMatchObject({ code: -2 })
  })
})

describe('a session that the server no longer accepts', () => {
  test('is ended once, however many requests are refused', async () => {
    answer = json({ code: 401 })
    const { http, toasts, session } = start()
    // Keeps each sign-out pending until the test settles it, so the renewal is still under way
    // when the other refusals come in.
    const signOuts: (() => void)[] = []
    session.logout = () => new Promise((done) => signOuts.push(done))
    // All three carry the same token. The first refusal starts the sign-out, and the others find a
    // renewal under way. A 401 for a request with a token raises no toast, whatever showError
    // says.
    await Promise.all([http.get('/a', { showError: false }), http.get('/b'), http.postJson('/c')])
    expect([signOuts.length, toasts]).toEqual([1, []])

    answer = (...request) => {
      session.token = 'a new token' // this request still carries the old one
      json({ code: 401 })(...request)
    }
    // Ends the renewal first. Otherwise /d would be ignored because of it, and not because its
    // token is no longer the session's.
    signOuts[0]?.()
    await http.get('/d')
    expect(signOuts).toHaveLength(1)
    await http.get('/e')
    expect(signOuts).toHaveLength(2)
  })

  test.each(['emailLogin', 'logout', 'delete'])('is not ended during %s, which ends it at the server', async (path) => {
    const { http, toasts, session } = start()
    session.logout = () => expect.fail('signed out')
    // Another request is refused while the sign-in or sign-out is still unanswered. The handler is
    // swapped first, so that the inner request doesn't come back here.
    answer = async (_, response) => {
      answer = json({ code: 401 })
      expect(await http.get('/a')).toMatchObject({ code: 401 })
      json({ code: 200, result: 'a new token' })(_, response, '')
    }
    expect(await http.post(`/v1/user/${path}`)).toMatchObject({ code: 200 })
    expect(toasts).toEqual([])
  })

  test('is waited for on a new device, which has none yet', async () => {
    answer = (request, response, body) =>
      json(request.headers.token ? { code: 200, result: body } : { code: 401 })(request, response, body)
    const { http, toasts, session } = start()
    session.token = null
    session.logout = () => expect.fail('signed out')
    expect(await http.postJson('/a', { params: { b: 1 } })).toMatchObject({ code: 401 }) // nor can it be had
    session.signIn = async () => {
      session.token = 'the first token'
    }
    expect(await http.postJson('/a', { params: { b: 1 } })).toMatchObject({ code: 200, result: '{"b":1}' })
    session.token = null
    expect(await http.uploadFile('/b', string(), new FormData())).toMatchObject({ ok: true }) // for a file as well
    // One request for the first call, where signing in brought no token, then two for each of the
    // others, refused with an empty token and sent again with the new one: 1 + 2 + 2 = 5.
    expect([received.length, toasts]).toEqual([5, []])
  })

  test('is not ended by a device sign-in or by the hosted backend', async () => {
    answer = json({ code: 401, message: 'No' })
    const { http, toasts, session } = start()
    session.logout = () => expect.fail('signed out')
    // A device sign-in is handled as one without a token, so its 401 is shown like any other
    // refusal.
    expect(await http.post('/v1/user/deviceLogin')).toMatchObject({ code: 401 })
    // A 401 from the hosted backend comes back as 4001, which errorHandle doesn't take for the end
    // of the session.
    expect(await http.get(`${servers.api}/bff/api/v1/notifications`)).toMatchObject({ code: 4001 })
    answer = json({ code: 401 })
    await http.get(`${servers.api}/bff/api/v1/notifications`)
    expect(toasts).toEqual(['No', 'No', 'Supabase service authentication failed, please try again later'])
  })
})

describe('the network', () => {
  test('is asked for nothing while the phone has none', async () => {
    const { http, toasts } = start({ network: 'none', baseUrl: 'https://api.example.invalid/api' })
    const offline = { code: -1, failureKind: 'offlineBeforeRequest', hasHttpResponse: false }
    expect(await http.get('/v1/x', { showError: false })).toMatchObject(offline)
    expect(toasts).toEqual([])
    expect(await http.get('/v1/x')).toMatchObject(offline)
    expect(toasts).toEqual([disconnected])
  })

  test('is not needed for a server on this machine', async () => {
    expect(await start({ network: 'none' }).http.get('/v1/x')).toMatchObject({ code: 200 })
    // Port 1 is blocked by fetch, so the call is sure to fail; with no network that failure counts
    // as -1 and not -2.
    const stopped = start({ network: 'none', baseUrl: 'http://127.0.0.1:1/api' })
    expect(await stopped.http.get('/v1/x')).toMatchObject({ code: -1 })
  })

  test('gets 40 seconds for an answer to begin and 30 for each further piece', async () => {
    // Settles once the request is at the server, when its time limit is already running. Moving
    // the clock earlier could miss the limit.
    const arrived = new Promise<ServerResponse>((done) => {
      answer = (_, response) => done(response)
    })
    const { http, clock } = start()
    const silent = http.get('/v1/x')
    await arrived
    await clock.advance(39_999)
    // A plain value in a race wins over a promise that is still pending, but loses to a settled
    // one listed before it.
    await expect(Promise.race([silent, 'still waiting'])).resolves.toBe('still waiting')
    await clock.advance(1)
    expect(await silent).toMatchObject({ code: -2, failureKind: 'connectionTimeout', message: abnormal })

    // Headers and a first piece, but no end: open() succeeds, and reading the body fails.
    answer = (_, response) => response.writeHead(200).write('{"code":')
    const stalled = await http.open('/v1/x')
    const text = stalled.ok && stalled.value.text()
    await clock.advance(30_000)
    await expect(text).rejects.toThrow('receiveTimeout')
  })

  test('gets five minutes for each piece of an upload, then one for the answer', async () => {
    let progress: Upload['onProgress'] = () => {}
    const { http, clock } = start({
      // Doesn't settle by itself: the abort at the time limit ends it. The test reports progress
      // by hand.
      upload: (_, { signal, onProgress }) => {
        progress = onProgress
        return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
      },
    })
    // With 1 of 2 bytes sent the upload goes on and gets another five minutes; with 2 of 2 just
    // the answer is missing, which gets one.
    for (const [sent, limitMs] of [
      [1, 300_000],
      [2, 60_000],
    ] as const) {
      const result = http.uploadFile('/v1/upload', string(), new FormData())
      // The progress report sets the limit anew: in the first round 89,000 + 299,999 ms pass
      // without a break, although the limit set at the start was 300,000.
      await clock.advance(89_000)
      progress(sent, 2)
      await clock.advance(limitMs - 1)
      await expect(Promise.race([result, 'still waiting'])).resolves.toBe('still waiting')
      await clock.advance(1)
      expect(await result).toMatchObject({ error: { kind: 'unreached', code: -2 } })
    }
  })

  test('is silent about a request that was called off', async () => {
    answer = () => {}
    const { http, toasts } = start()
    const cancel = new AbortController()
    const result = http.request('/v1/x', { signal: cancel.signal })
    cancel.abort()
    expect(await result).toMatchObject({ code: -2, failureKind: 'cancel' })
    expect(toasts).toEqual([])
  })

  test('has no place for an address that makes no sense', async () => {
    // The space makes the address unparsable, so ApiRequests puts about:invalid in its place and
    // fetch fails on it.
    const address = 'https://no host'
    for (const result of [start().http.get(address), start({ baseUrl: address }).http.get('/v1/x')])
      expect(await result).toMatchObject({ code: -2, failureKind: 'connectionError' })
  })

  test('that breaks off in the middle of a file gives none', async () => {
    answer = (_, response) => {
      // Promises 100 bytes and sends 4. The 20 ms run in real time and let the piece arrive before
      // the connection breaks.
      response.writeHead(200, { 'content-length': 100 }).write('half')
      setTimeout(() => response.destroy(), 20)
    }
    const progress: number[][] = []
    const write = async (body: ReadableStream) => void (await new Response(body).text())
    const result = await start().http.downloadFile(`${servers.files}/a`, write, (...counts) => progress.push(counts))
    expect(result).toMatchObject({ code: -2, failureKind: 'connectionError' })
    expect(progress).toEqual([[4, 100]])
  })
})
