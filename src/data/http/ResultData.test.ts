/*
 * Checks that reading a page gives an array of records even when the input is undefined or its
 * records null, and skips null entries.
 */
import { expect, test } from 'vitest'
import { readDataList } from './ResultData'

test.each([
  [undefined, { records: [] }],
  [
    { records: null, page: {} },
    { records: [], page: { isHaveNext: false } },
  ],
  [
    { records: [{ id: 1 }, null, { id: 2 }], page: { isHaveNext: true }, totalCount: 7 },
    { records: [1, 2], page: { isHaveNext: true }, totalCount: 7 },
  ],
])('reads the page %j', (json, list) => {
  expect(readDataList(json, ({ id }) => id)).toEqual(list)
})
