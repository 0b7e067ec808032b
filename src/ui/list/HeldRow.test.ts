/*
 * Tests where a pulled row lands, by numbers alone and without any elements.
 */
import { expect, test } from 'vitest'
import { landingPlace } from './HeldRow'

// The third row is three times as high as the others.
const heights = [50, 50, 150, 50]
const rows = {
  count: heights.length,
  getItemOffset: (index: number) => heights.slice(0, index).reduce((sum, height) => sum + height, 0),
  getItemSize: (index: number) => heights[index] ?? 0,
}

// The rows start at 0, 50, 100 and 250, with their middles at 25, 75, 175 and 275. Row 1 pulled by
// 60 has its lower edge at 160 and stays; by 80 it is at 180, past 175, and lands at 2.
test.each([
  ['stays when it is moved by less than half a row', 1, 20, 1],
  ['passes the row whose middle its lower edge has passed', 0, 30, 1],
  ['needs a longer way past a high row', 1, 60, 1],
  ['passes the high row in its middle', 1, 80, 2],
  ['goes up to the start', 3, -250, 0],
  ['goes down to the end', 0, 250, 3],
])('a pulled row %s', (_, from, distance, to) => {
  expect(landingPlace(rows, from, distance)).toBe(to)
})
