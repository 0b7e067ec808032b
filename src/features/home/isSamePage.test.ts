import { expect, test } from 'vitest'
import { isSamePage } from './isSamePage'

test.each([
  ['/article?id=1', '/article?id=1&albumId=2', true],
  ['/album?autoCollect=true&id=1', '/album?id=1', true],
  ['/album?id=1', '/album?id=2', false],
  ['/album?id=1', '/article?id=1', false],
  ['/articles?filter=all', '/articles', false],
])('whether %s and %s show the same: %s', (one, other, isSame) => {
  expect(isSamePage(one, other)).toBe(isSame)
})
