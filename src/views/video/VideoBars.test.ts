import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { VideoBars } from './VideoBars'

test('the bars go 3 s after their last use, but not while the slider is held', async () => {
  const clock = new FakeClock()
  const bars = new VideoBars(clock)
  bars.keep() // a double tap on the bare picture doesn't bring them
  expect(bars.state.status).toBe('hidden')
  bars.toggle()
  await clock.advance(2900)
  bars.keep()
  await clock.advance(2900)
  bars.hold()
  await clock.advance(10_000)
  expect(bars.state.status).toBe('shown')
  bars.keep()
  await clock.advance(3000)
  expect(bars.state.status).toBe('fading')
  bars.toggle() // a tap on bars that are just going brings them back for their whole time
  await clock.advance(2900)
  expect(bars.state.status).toBe('shown')
  bars.toggle()
  await clock.advance(500)
  expect(bars.state.status).toBe('hidden')
})
