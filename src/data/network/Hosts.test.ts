/*
 * Plays networks of different speed on a fake clock and checks when a host counts as silent and
 * when it counts as back. `start` builds one host whose sign of life takes `answerMs`, and notes
 * each event with the tick at which it came. The tests start requests, move the clock and compare
 * the notes. The expected ticks follow from the pauses in `Host`, so a change to one of those
 * shifts the numbers here.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { AppState } from '#/platform/Device'
import { FakeHosts } from './Hosts'

/**
 * As an answer time: the wait for it doesn't end.
 */
const never = Number.POSITIVE_INFINITY

/** A network on which every answer takes so long. */
function start(answerMs: number, state: AppState = 'resumed') {
  const clock = new FakeClock()
  // An object, so that a test can change the speed midway; each question reads it when it is
  // asked.
  const network = { answerMs }
  const asked: number[] = []
  const hosts = new FakeHosts(
    clock,
    async () => {
      asked.push(clock.ticks())
      await clock.wait(network.answerMs)
    },
    state,
  )
  const host = hosts.of('https://api.example.com/api/v1/words')
  const events: string[] = []
  const note = (text: string) => events.push(`${clock.ticks()} ${text}`)
  hosts.onReturn(() => note('it answers again'))
  /** Asks for something, about which the server thinks for a while. */
  const request = (name: string, thinkingMs = 0) => {
    // `await` only stores this callback, so `ignoreAnswer` is set by the time it runs. A lost
    // request must not be answered later as well.
    const stopAwaiting = host.await(() => {
      ignoreAnswer()
      note(`${name} is lost`)
    })
    const ignoreAnswer = clock.after(network.answerMs + thinkingMs, () => {
      stopAwaiting()
      host.heard()
      note(`${name} is answered`)
    })
  }
  /** How long somebody waits who wants something now, and whether it is any use. */
  const look = async () => {
    const startedAt = clock.ticks()
    const answer = host.isSilent().then((isSilent) => [clock.ticks() - startedAt, isSilent])
    // `isSilent` takes at most one second, so the answer is there after this.
    await clock.advance(1000)
    return answer
  }
  return { clock, network, hosts, asked, events, request, look }
}

test('where nobody answers, one request finds out for all', async () => {
  const { clock, hosts, events, request, look } = start(never)
  request('the first')
  await clock.advance(4000)
  request('the second')
  await clock.advance(1000)
  // The first request is quiet for 2000 ms, then the host gets 3000 ms for a sign: 5000. The
  // second, sent at 4000, shares that outcome instead of starting a wait of its own.
  expect(events).toEqual(['5000 the first is lost', '5000 the second is lost'])
  expect(await hosts.of('https://files.example.com').isSilent()).toBe(false)
  // The host is asked again every 2500 ms, less than the 3000 ms after which `isSilent` would ask
  // by itself, so nobody has to wait.
  for (let second = 0; second < 10; second++) expect(await look()).toEqual([0, true])
})

test.each([
  ['a slow network', 2000, 0],
  ['a very slow network', 4500, 0],
  ['a server that thinks for a minute', 100, 60_000],
])('%s loses nothing', async (_, answerMs, thinkingMs) => {
  const { clock, asked, events, request } = start(answerMs)
  request('the first', thinkingMs)
  await clock.advance(1500)
  request('the second', thinkingMs)
  await clock.advance(100_000)
  expect(events.map((event) => event.replace(/^\d+ /, ''))).toEqual(['the first is answered', 'the second is answered'])
  // During the minute of thinking, the host is asked only about every ten seconds, since each sign
  // of life puts the next look off.
  expect(asked.length).toBeLessThan(10)
})

test('a network slower than any should be loses one request, and then gets the time that it needs', async () => {
  const { clock, events, request } = start(6000)
  request('the first')
  await clock.advance(10_000)
  request('the second')
  await clock.advance(10_000)
  // The question of 2000 is answered at 8000, after the host was given up at 5000. Having taken
  // 6000 ms, it raises the time for a sign to 12,000 ms, so the second request, sent at 10,000,
  // lives until its answer at 16,000.
  expect(events).toEqual(['5000 the first is lost', '8000 it answers again', '16000 the second is answered'])
})

test('soon after the network has come back, everybody learns of it', async () => {
  const { clock, network, events, request, look } = start(never)
  request('one')
  await clock.advance(60_000)
  network.answerMs = 100
  await clock.advance(3000)
  // Questions go out at 5000 plus multiples of 2500. The one at 60,000 still meets the dead
  // network, the one at 62,500 is answered 100 ms later.
  expect(events).toEqual(['5000 one is lost', '62600 it answers again'])
  expect(await look()).toEqual([0, false])
})

test.each([
  ['only while nobody else answers', false, 1440],
  ['less and less while others do', true, 200],
])('a host that stays away is asked on quickly %s', async (_, isOtherAlive, mostQuestions) => {
  const { clock, hosts, network, asked, events, request } = start(never)
  request('one')
  await clock.advance(5000)
  for (let minute = 0; minute < 60; minute++) {
    if (isOtherAlive) hosts.of('https://files.example.com').heard()
    await clock.advance(60_000)
  }
  expect(asked.length).toBeGreaterThan(mostQuestions / 2)
  expect(asked.length).toBeLessThan(mostQuestions * 1.1)
  network.answerMs = 100
  // After an hour of silence the pause has grown sixtyfold, to 150 seconds, so the return may be
  // noticed that late.
  await clock.advance(isOtherAlive ? 180_000 : 3000)
  expect(events).toHaveLength(2)
})

test('who can’t be reached at all is silent at once, unless only one request was refused', async () => {
  const clock = new FakeClock()
  let isReachable = true
  const hosts = new FakeHosts(clock, async () => {
    if (!isReachable) throw new TypeError('Failed to fetch')
  })
  let returns = 0
  hosts.onReturn(() => returns++)
  const host = hosts.of('https://api.example.com')
  host.missed()
  await clock.advance(100)
  expect(await host.isSilent()).toBe(false)
  isReachable = false
  // The question fails at once too, which ends the wait for a sign early: the host is silent
  // without the usual 3000 ms.
  host.missed()
  await clock.advance(100)
  expect(await host.isSilent()).toBe(true)
  isReachable = true
  await clock.advance(3000)
  expect([await host.isSilent(), returns]).toEqual([false, 1])
})

test('while the app plays in a pocket, a silent host is asked only when something is wanted from it', async () => {
  const { clock, network, asked, request, look } = start(never, 'paused')
  request('one')
  await clock.advance(60_000)
  // The retry timer goes on in the background but asks nothing; 2000 is the question that found
  // the silence.
  expect(asked).toEqual([2000])
  // The first look asks the host and gives up after a second. The second comes 1000 ms after that
  // question, too soon for another, and gets the known state at once.
  expect([await look(), await look()]).toEqual([
    [1000, true],
    [0, true],
  ])
  await clock.advance(60_000)
  network.answerMs = 100
  expect(await look()).toEqual([100, false])
})
