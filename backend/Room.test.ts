import { expect, test, vi } from 'vitest'
import { Room } from './Room'

test('a disk that is nearly full takes what learners learn, and no films', () => {
  vi.spyOn(console, 'warn').mockReturnValueOnce()
  const room = new Room('', () => 5e8)
  const anna = { network: '', account: 'anna', isNamed: true }
  expect([room.take(anna, 5000), room.take(anna, 5_000_000)]).toEqual([true, false])
})
