/*
 * Drives Intake with work that ends only when the test says so, so that each step shows who begins
 * after which end.
 */
import { expect, test } from 'vitest'
import { Intake } from './Intake'

test('what a network sends at once has its share of the memory; the rest waits, and nobody else with it', async () => {
  const intake = new Intake(100)
  const begun: string[] = []
  const ends: (() => void)[] = []
  const send = (network: string, bytes: number) =>
    intake.take(network, bytes, () => {
      begun.push(`${network} ${bytes}`)
      return new Promise<void>((end) => ends.push(end))
    })
  // With 60 in use, 50 doesn't fit; 40 would, but stays behind it in the queue. The 200 begins
  // because b has nothing there yet.
  const sent = [send('a', 60), send('a', 50), send('a', 40), send('b', 200), send('b', 1)]
  const beginnings = [
    ['a 60', 'b 200'],
    ['a 60', 'b 200', 'a 50', 'a 40'],
    ['a 60', 'b 200', 'a 50', 'a 40', 'b 1'],
  ]
  for (const expected of beginnings) {
    await expect.poll(() => begun).toEqual(expected)
    ends.shift()?.()
  }
  for (const end of ends) end()
  await Promise.race(sent.slice(0, 2))
})
