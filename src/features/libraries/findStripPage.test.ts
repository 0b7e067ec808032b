import { expect, test } from 'vitest'
import { findStripPage } from './findStripPage'

test.each([
  [0, 0],
  [35, 0],
  [36, 1],
  [397, 2],
  [600, 2],
])('of seven cards on a narrow phone, scrolled by %i px, page %i of three is seen', (scrolledPx, page) => {
  expect(findStripPage({ widthPx: 360, scrolledPx, count: 7 })).toEqual({ page, pages: 3 })
})
