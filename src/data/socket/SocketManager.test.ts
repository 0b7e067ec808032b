/*
 * Runs the socket manager over real WebSockets against a backend that is started anew for each
 * test, while a fake clock drives the heartbeat and the time limits. `start` signs in, wires the
 * parts and waits for the first ping, so a test begins with an open connection. The traffic itself
 * takes real time that the fake clock doesn't move. That is why the tests poll what the backend
 * has received before they go on.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { WebSocket as NodeWebSocket } from 'ws'
import { signIn } from '#/../backend/ask'
import { type Backend, startBackend } from '#/../backend/server'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import { FakeHosts } from '#/data/network/Hosts'
import { SocketManager } from './SocketManager'
import { WebSocketBootstrap } from './WebSocketBootstrap'

let backend: Backend
beforeEach(async () => {
  backend = await startBackend()
})
afterEach(() => backend.close())

/** Starts the chat of a learner who is signed in, and waits for the connection. */
async function start() {
  const clock = new FakeClock()
  const session = {
    token: (await signIn(backend)) as string | null,
    dbLanguage: 'zh_CN',
    // May name `change` before its declaration because it runs only later. Going through `change`
    // makes the manager follow the new token, as after any other change of the session.
    refreshToken: async () => change({ token: await signIn(backend) }),
  }
  const header = {
    // A getter, so that each new connection reads the language of that moment. A plain object
    // would go on sending zh_CN after a change.
    get settable() {
      return { Model: '手机', 'Dict-Language': session.dbLanguage }
    },
  }
  // The empty error listener is needed because a Node event emitter throws when an error has no
  // listener. The close event still follows and reports the loss.
  const connection = new WebSocketBootstrap(
    { wsUrl: `${backend.url.replace('http', 'ws')}/ws` },
    header,
    { state: 'resumed', onState: () => () => {} },
    clock,
    new FakeHosts(clock),
    (url, protocols) => new NodeWebSocket(url, protocols).on('error', () => {}) as unknown as WebSocket,
  )
  const socket = new SocketManager(connection, session, clock)
  // The fields are assigned first, because `followSession` compares them with those the socket was
  // opened with.
  const change = (fields: Partial<typeof session>) => {
    Object.assign(session, fields)
    socket.followSession()
  }
  const heard: unknown[] = []
  const stopListening = socket.onReceiveData((...what) => heard.push(what))
  socket.start()
  await connected(1)
  return { socket, clock, session, change, heard, stopListening }
}

const pings = () => backend.received('SEND ws:ping')
/** The first thing that goes over every new connection is a ping. */
const connected = (times: number) => expect.poll(() => pings()).toHaveLength(times)

test('gets the answer to its own request, and hears what nobody asked for', async () => {
  const { socket, clock, session, heard, stopListening } = await start()
  expect(await socket.sendRequest({ type: 'message', requestId: 'm1', dataBody: { text: 'hi' } })).toEqual(
    success({ text: 'hi' }),
  )
  expect(backend.received('SEND ws:message')).toMatchObject([
    {
      headers: { model: '手机', token: session.token },
      body: { requestId: 'm1', type: 'message', token: null, timestamp: clock.now(), dataBody: { text: 'hi' } },
    },
  ])

  // The ack is dropped, as only packets of type "message" reach listeners. The last packet bears
  // the id of a request that is already settled and removed, so it is heard like unasked news,
  // together with its id.
  backend.send({ type: 'ack', dataBody: 'for nobody' })
  backend.send({ type: 'message', dataBody: 'news' })
  backend.send({ type: 'message', requestId: 'm1', dataBody: { errorCode: 7, errorMessage: 'no' } })
  await expect.poll(() => heard).toHaveLength(2)
  expect(heard).toEqual([
    [success('news'), null],
    [refusal({ code: 7, message: 'no' }), 'm1'],
  ])

  stopListening()
  backend.send({ type: 'message', dataBody: 'more news' })
  socket.sendPacket({ type: 'ack', dataBody: { other: 'u7' } })
  expect(socket.sendBinaryData(new Uint8Array([1, 2]))).toBe(true)
  await expect.poll(() => backend.received('SEND ws:binary')).toHaveLength(1)
  expect(heard).toHaveLength(2)

  // One heartbeat later the second ping goes over the same connection, so the count of 2 means no
  // new opening here.
  await clock.advance(10_000)
  await connected(2)
})

test('a request without an answer fails after 10 seconds, one that may be sent again after 20', async () => {
  const { socket, clock } = await start()
  backend.behave('SEND ws:message', { delayMs: Infinity })
  const times: unknown[] = []
  // The ticks are read once the answer is there, so each entry tells when the waiting ended. The
  // first request ends last: its limit is 2 × 10,000 ms.
  const ask = async (resendOnReconnect: boolean) => {
    const answer = await socket.sendRequest({ type: 'message' }, { resendOnReconnect })
    times.push([clock.ticks(), answer])
  }
  void ask(true)
  void ask(false)
  await clock.advance(30_000)
  expect(times).toEqual([
    [10_000, refusal({ code: -2 })],
    [20_000, refusal({ code: -2 })],
  ])
})

test('sends again over the next connection what may be sent twice', async () => {
  const { socket, clock } = await start()
  backend.behave('SEND ws:message', { breakAfter: 0, times: 1 })
  const answer = socket.sendRequest({ type: 'message', dataBody: 'a' }, { resendOnReconnect: true })
  const lost = socket.sendRequest({ type: 'message', dataBody: 'b' })
  // The failed send is more than a check: it wakes the connection, which then opens at once.
  // Otherwise the next attempt would wait for a pause of 5 seconds on a clock that nobody moves.
  await expect.poll(() => socket.sendPacket({ type: 'ack' })).toBe(false)
  await connected(2)
  expect(await answer).toEqual(success('a'))
  // The second request isn't sent again, but it stays pending over the new connection until its
  // own limit runs out.
  await clock.advance(10_000)
  expect(await lost).toEqual(refusal({ code: -2 }))
})

test('two pings without an answer open it anew, and a recording follows its message again', async () => {
  const { socket, clock } = await start()
  await socket.sendRequest({ type: 'ack' }) // so the first ping has its answer, too
  // The four frames left without an answer are the pings at 10 and 20 seconds, the message and its
  // recording. At 30 seconds two pings are unanswered, so the heartbeat opens a new connection
  // instead of sending a third, and what goes over that one is answered.
  backend.behave('SEND ws:*', { delayMs: Infinity, times: 4 })
  const opens: number[] = []
  socket.onOpen(() => opens.push(clock.ticks()))
  await clock.advance(10_000)
  await connected(2)
  await clock.advance(10_000)
  await connected(3)
  const attachment = new Blob(['sound'])
  const answer = socket.sendRequest({ type: 'message', dataBody: 'a' }, { attachment, resendOnReconnect: true })
  await clock.advance(10_000)
  expect(await answer).toEqual(success('a'))
  expect(opens).toEqual([30_000])
  const sent = backend.received().filter(({ method }) => method === 'SEND')
  const kinds = sent.map(({ path }) => path.slice(3))
  // The list starts at the first message, which leaves out the earlier pings and the ack. On the
  // new connection the ping goes first, then the message, then its recording.
  expect(kinds.slice(kinds.indexOf('message'))).toEqual(['message', 'binary', 'ping', 'message', 'binary'])
})

test('stays with a server that answers no pings', async () => {
  backend.behave('SEND ws:ping', { delayMs: Infinity })
  const { socket, clock } = await start()
  const opens: number[] = []
  socket.onOpen(() => opens.push(clock.ticks()))
  await clock.advance(60_000)
  // One ping at the opening and six heartbeats in 60 seconds make seven. Silence counts as a loss
  // only after the server has answered a ping at least once.
  await connected(7)
  expect(await socket.sendRequest({ type: 'message', dataBody: 'a' })).toEqual(success('a'))
  expect(opens).toEqual([])
})

test('another language opens it anew, keeps those who listen and fails those who wait', async () => {
  const { socket, change, heard } = await start()
  backend.behave('SEND ws:message', { delayMs: Infinity })
  const ask = () => socket.sendRequest({ type: 'message', requestId: 'm1' }, { resendOnReconnect: true })
  // Both have the same id, so the second takes the place of the first, whose promise then follows
  // the second's answer. Settling one entry therefore ends both, and a change of session does so
  // even for requests that may be sent again.
  const answers = [ask(), ask()] // the learner may send a message again
  change({ dbLanguage: 'ja' })
  expect(await Promise.all(answers)).toEqual([refusal({ code: -2 }), refusal({ code: -2 })])
  await connected(2)
  expect(pings().map(({ headers }) => headers['dict-language'])).toEqual(['zh_CN', 'ja'])
  backend.send({ type: 'message', dataBody: 'news' })
  await expect.poll(() => heard).toEqual([[success('news'), null]])
})

test('once the server refuses the token, it has it renewed and opens anew with the new one', async () => {
  const { socket, session } = await start()
  const { token } = session
  // A second start changes nothing while the session is the same and the connection stands.
  socket.start()
  await backend.expireSessions()
  const ask = () => socket.sendRequest({ type: 'message', dataBody: 'a' })
  // Both refusals arrive before the renewal ends. A request still waiting when the socket opens
  // anew would get -2 instead of 401.
  expect(await Promise.all([ask(), ask()])).toEqual([refusal({ code: 401 }), refusal({ code: 401 })])
  await connected(2)
  expect(session.token).not.toBe(token)
  expect(await ask()).toEqual(success('a'))
  // One login comes from `start`, the other from the single renewal that both refusals share.
  expect(backend.received('/v1/user/deviceLogin')).toHaveLength(2)
})

test('closes when the learner signs out, and opens for the next one', async () => {
  const { socket, change, heard } = await start()
  change({ token: null })
  // A failed send wakes the connection, but after signing out there is no client to open it for,
  // so it stays closed.
  expect(socket.sendPacket({ type: 'ack' })).toBe(false)
  backend.send({ type: 'message', dataBody: 'for the one before' })
  // No second `start` is needed: the manager remembers that the socket is wanted and opens it as
  // soon as there is a token.
  change({ token: await signIn(backend, 'device-2') })
  await connected(2)
  expect(heard).toEqual([])
})
