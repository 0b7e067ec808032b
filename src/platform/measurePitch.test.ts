/*
 * Checks the pitch search on made-up voices of known pitch, and on sounds that have none.
 */
import { expect, test } from 'vitest'
import { findPitch } from './measurePitch'

/** A second of a voice: a tone with its overtones, which are louder than itself. */
const voice = (pitch: number) =>
  Float32Array.from({ length: 8000 }, (_, at) => {
    const turn = (2 * Math.PI * pitch * at) / 8000
    return (Math.sin(turn) + 2 * Math.sin(2 * turn) + Math.sin(3 * turn)) / 8
  })

// Periods are whole samples, so some error is unavoidable: 180 has a period of 44.4 samples, and
// 44 gives 181.8.
test.each([85, 120, 180, 250])('finds a voice of %i vibrations a second', (pitch) => {
  expect(Math.abs((findPitch(voice(pitch)) ?? 0) / pitch - 1)).toBeLessThan(0.03)
})

test('finds none in silence and noise', () => {
  // A fixed seed makes the same noise in each run.
  let seed = 1
  const noise = () => {
    seed = (seed * 16_807) % 2_147_483_647
    return seed / 2_147_483_647 - 0.5
  }
  expect(findPitch(new Float32Array(8000))).toBeUndefined()
  expect(findPitch(Float32Array.from({ length: 8000 }, noise))).toBeUndefined()
})
