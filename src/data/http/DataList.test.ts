/*
 * Reads pages with missing, null and malformed parts through the list schema and checks that the
 * good records survive and the rest falls back.
 */
import { number, parse } from 'valibot'
import { expect, test } from 'vitest'
import { record } from '#/base/schema'
import { dataList } from './DataList'

/**
 * What a missing page and a missing total are read as.
 */
const rest = { page: null, totalCount: null }

test.each([
  [{}, { ...rest, records: [] }],
  [
    { records: null, page: {} },
    { ...rest, records: [], page: { isHaveNext: false } },
  ],
  [
    { records: [{ id: 1 }, null, { id: 'x' }, { id: 2 }], page: { isHaveNext: true }, totalCount: 7 },
    { records: [{ id: 1 }, { id: 2 }], page: { isHaveNext: true }, totalCount: 7 },
  ],
])('reads of the page %j what is readable', (json, list) => {
  expect(parse(dataList(record({ id: number() })), json)).toEqual(list)
})
