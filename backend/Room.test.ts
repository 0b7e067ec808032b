import { expect, test, vi } from 'vitest'
import { Room } from './Room'

test('a disk that is nearly full takes what learners learn, and no films', () => {
  vi.spyOn(console, 'warn').mockReturnValueOnce()
  const room = new Room([], () => 5e8)
  const anna = { network: '', account: 'anna', isNamed: true }
  expect([room.take(anna, 5000), room.take(anna, 5_000_000)]).toEqual([true, false])
})

test('the films of a few don’t keep a whole school from learning', () => {
  vi.spyOn(console, 'warn').mockReturnValueOnce()
  const room = new Room([], () => 1e12)
  const school = { network: 'school', account: '', isNamed: false }
  room.use(school, 50e9)
  expect([room.take(school, 5000), room.take(school, 5_000_000)]).toEqual([true, false])
})
