import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Repeats } from './Repeats'

test('a link acts again after three seconds, however often it was tapped meanwhile', async () => {
  const clock = new FakeClock()
  const repeats = new Repeats(clock)
  const answers: boolean[] = []
  for (const pauseMs of [0, 1500, 1499, 1]) {
    await clock.advance(pauseMs)
    answers.push(repeats.isRepeat('article:1'))
  }
  expect(answers).toEqual([false, true, true, false])
  expect(repeats.isRepeat('article:2')).toBe(false)
})
