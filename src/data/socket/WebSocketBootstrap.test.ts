/*
 * Drives the connection with fake sockets that do only what a test tells them, and measures
 * attempts, pauses and limits on a fake clock. `start` wires the parts and records the second of
 * each attempt and the order of the client's callbacks. Each new socket is handed to `answer`,
 * which lets it open, fail or stay silent.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHosts } from '#/data/network/Hosts'
import type { AppState } from '#/platform/Device'
import { WebSocketBootstrap } from './WebSocketBootstrap'

class FakeSocket {
  onopen: (() => void) | null = null
  onmessage: ((event: { data: unknown }) => void) | null = null
  onclose: ((event: { wasClean: boolean; code: number; reason: string }) => void) | null = null
  isClosed = false
  readonly sent: unknown[] = []

  send(frame: unknown) {
    this.sent.push(frame)
  }

  close() {
    this.isClosed = true
  }

  /**
   * 1006 is the code for a connection that ended without a closing handshake. Once the socket has
   * been left its handler is null, and this does nothing.
   */
  fail() {
    this.onclose?.({ wasClean: false, code: 1006, reason: '' })
  }
}

/**
 * @param answer what each new connection meets with.
 * @param askForSign ends when the host gives one.
 */
function start(answer: (socket: FakeSocket) => void = () => {}, askForSign = async () => {}) {
  const clock = new FakeClock()
  const hosts = new FakeHosts(clock, askForSign)
  const sockets: FakeSocket[] = []
  const events: unknown[] = []
  const attempts: number[] = []
  let tell = (_: AppState) => {}
  const device = {
    state: 'resumed' as AppState,
    onState(listener: typeof tell) {
      tell = listener
      return () => {}
    },
  }
  const connection = new WebSocketBootstrap({ wsUrl: 'ws://test/ws' }, { settable: {} }, device, clock, hosts, () => {
    const socket = new FakeSocket()
    sockets.push(socket)
    attempts.push(clock.ticks() / 1000)
    // Waits for the next step of the clock, because the handlers are attached only after this
    // function has returned the socket. An immediate answer would find none.
    clock.after(0, () => answer(socket))
    return socket as unknown as WebSocket
  })
  const client = {
    token: 'the token',
    onOpen: () => events.push('open'),
    onClose: () => events.push('close'),
    onMessage: (frame: unknown) => events.push(frame),
  }
  const see = (state: AppState) => {
    // Set before the listener is told, since a lost connection reads the state directly to decide
    // whether to plan another attempt.
    device.state = state
    tell(state)
  }
  return { connection, client, clock, sockets, attempts, events, see }
}

const refuse = (socket: FakeSocket) => socket.fail()
const accept = (socket: FakeSocket) => socket.onopen?.()
/**
 * In seconds: the first attempt and ten more, each 5 seconds after the failure before it. The
 * eleventh failure finds the counter at 10 and plans nothing.
 */
const elevenAttempts = [0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50]

// Each of these events sets the counter back to 0, so a whole new series follows and not just one
// attempt.
test.each<[string, (app: ReturnType<typeof start>) => void]>([
  ['the learner returns', ({ see }) => see('resumed')],
  ['something is to be sent', ({ connection }) => expect(connection.sendMessage('text')).toBe(false)],
  ['a page needs it', ({ connection }) => connection.wake()],
  ['the network is another one', ({ connection }) => connection.reconnectOnNetworkChange()],
])('after ten vain attempts it rests until %s', async (_, happen) => {
  const app = start(refuse)
  app.connection.initWebSocket(app.client)
  await app.clock.advance(1000_000)
  expect(app.attempts).toEqual(elevenAttempts)

  happen(app)
  await app.clock.advance(1000_000)
  expect(app.attempts.slice(11)).toEqual(elevenAttempts.map((time) => time + 1000))
})

test('what is lost in the background is opened again when the learner returns', async () => {
  const { connection, client, clock, sockets, attempts, events, see } = start(accept)
  connection.initWebSocket(client)
  await clock.advance(1000)
  see('hidden')
  // While the app is hidden, a loss is reported to the client but no attempt is planned, so the 59
  // seconds that follow bring none.
  sockets[0]?.fail()
  await clock.advance(59_000)
  expect(attempts).toEqual([0])
  see('resumed')
  await clock.advance(0)
  expect(attempts).toEqual([0, 60])
  expect(events).toEqual(['open', 'close', 'open'])
  // Returning again while the connection stands must not open another.
  see('resumed')
  expect(connection.sendMessage('text')).toBe(true)
  expect(sockets[1]?.sent).toEqual(['text'])
  expect(attempts).toHaveLength(2)
})

test('an attempt without any answer ends after 10 seconds', async () => {
  const { connection, client, clock, sockets, attempts } = start()
  connection.initWebSocket(client)
  await clock.advance(9000)
  // Sending during an attempt neither starts a new one nor extends its limit. It ends at 10
  // seconds, and after the pause of 5 the next one starts at 15.
  connection.sendMessage('text')
  await clock.advance(6000)
  expect(attempts).toEqual([0, 15])
  expect(sockets[0]?.isClosed).toBe(true)
})

test('a connection that brings nothing any more is left as soon as the host is known to be silent', async () => {
  const { connection, client, clock, sockets, attempts, events } = start(accept, () => new Promise(() => {}))
  connection.initWebSocket(client)
  await clock.advance(60_000)
  // The opening counted as a sign of the server and ended the waiting that began with the attempt.
  // Only the send below starts it again.
  expect(attempts).toEqual([0]) // nobody waits for anything
  connection.sendMessage('text')
  await clock.advance(5000)
  expect(events).toEqual(['open', 'close'])
  expect(sockets[0]?.isClosed).toBe(true)
})

test('what a connection says after it was left concerns nobody', async () => {
  const { connection, client, clock, sockets, events } = start(accept)
  // Without a client there is nobody to connect for, so no socket is made.
  connection.reconnectOnNetworkChange()
  expect(sockets).toEqual([])
  connection.initWebSocket(client)
  await clock.advance(0)
  connection.reconnectOnNetworkChange()
  await clock.advance(0)
  connection.closeConnect()
  const count = events.length
  // Leaving a socket sets its handlers to null before closing it, so neither a late frame nor a
  // late failure reaches the client.
  for (const socket of sockets) {
    socket.onmessage?.({ data: 'late' })
    socket.fail()
  }
  // Long enough for any planned attempt to show: closing also calls off the timers.
  await clock.advance(100_000)
  expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true, true])
  expect(events).toHaveLength(count)
})
