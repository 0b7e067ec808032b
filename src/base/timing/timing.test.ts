/*
 * Checks the helpers for timing with a FakeClock that the tests move by hand, so that limits are
 * met to the millisecond and nothing waits for real time. The polling tests share `poll`, which
 * notes when checks ran and when polling ended. The tests of Questions need no clock: they count
 * how often a question is put, or look at which answer comes back.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { EventThrottler } from './EventThrottler'
import { PagePollingHelper } from './PagePollingHelper'
import { Questions } from './Questions'

// The bound is strict: at 300 ms the second tap is still refused, at 301 it runs. The refused tap
// is dropped and not made up for, hence two runs from three taps.
test('a throttled action runs again only when more than the pause has passed', async () => {
  const clock = new FakeClock()
  const throttler = new EventThrottler(clock)
  let runs = 0
  const tap = () => throttler.throttle(() => runs++)
  expect(tap()).toBe(true)
  await clock.advance(300)
  expect(tap()).toBe(false)
  await clock.advance(1)
  expect(tap()).toBe(true)
  expect(runs).toBe(2)
})

// Each call starts the second anew: the calls come at 0, 999 and 1998 ms, so nothing has run at
// 2997, and at 2998 only the last one does.
test('a debounced action runs once, a second after the last call', async () => {
  const clock = new FakeClock()
  const throttler = new EventThrottler(clock)
  const searches: string[] = []
  for (const text of ['a', 'ap', 'app']) {
    throttler.debounce(() => searches.push(text))
    await clock.advance(999)
  }
  expect(searches).toEqual([])
  await clock.advance(1)
  expect(searches).toEqual(['app'])
})

/**
 * Times are noted in seconds. `onCheck` gets the number of the check, counted from 1, because the
 * time is pushed before it is called.
 */
function poll(onCheck: (check: number) => boolean | Promise<boolean>) {
  const clock = new FakeClock()
  const checks: number[] = []
  const finished: number[] = []
  const polling = new PagePollingHelper(
    clock,
    async () => {
      checks.push(clock.ticks() / 1000)
      return onCheck(checks.length)
    },
    () => finished.push(clock.ticks() / 1000),
  )
  polling.start()
  return { clock, polling, checks, finished }
}

test('polling gives up after 15 checks that come more and more rarely', async () => {
  const { clock, checks, finished } = poll(() => false)
  await clock.advance(1_000_000)
  expect(checks).toEqual([0, 2, 4, 7, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100, 110])
  expect(finished).toEqual([])
})

test('polling ends with the check that succeeds', async () => {
  const { clock, checks, finished } = poll((check) => check === 3)
  await clock.advance(1_000_000)
  expect(checks).toEqual([0, 2, 4])
  expect(finished).toEqual([4])
})

test.each([true, false])('a check that was under way when polling stopped has no consequences: %s', async (answer) => {
  let settle = (_: boolean) => {}
  const { clock, polling, checks, finished } = poll(() => new Promise((resolve) => (settle = resolve)))
  // The check must have begun before `stop`: until then `settle` is the empty function and would
  // answer nothing.
  await clock.advance(0)
  polling.stop()
  settle(answer)
  await clock.advance(1_000_000)
  expect(checks).toEqual([0])
  expect(finished).toEqual([])
})

test('an answer that something has overtaken is asked for again, but not for ever', async () => {
  const questions = new Questions()
  const ask = async (changes: number) => {
    let asked = 0
    const question = async () => {
      // With one change the first answer, 1, is outdated while it is being given, so the second,
      // 2, counts. With endless changes the fifth is taken as it is.
      if (asked++ < changes) questions.outdate()
      return asked
    }
    return questions.ask(question)
  }
  expect([await ask(0), await ask(1), await ask(Infinity)]).toEqual([1, 2, 5])
})

test('while changes that show already are on their way, nobody is asked', async () => {
  const questions = new Questions()
  const server = { order: 'old' }
  const save = async (order: string, isRefused = false) => {
    await new Promise((resolve) => setTimeout(resolve))
    if (isRefused) throw new Error('The server is away')
    server.order = order
  }
  const refused = questions.during(save('', true))
  const asked = questions.ask(async () => server.order)
  // This save begins after the question was put and still holds it back. The refused one before it
  // must not block the question for good.
  void questions.during(save('new'))
  await expect(refused).rejects.toThrow('away')
  expect(await asked).toBe('new')
})
