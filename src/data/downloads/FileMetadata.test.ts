/*
 * Compares versions of a file as server and phone know them, by tag first and by date when neither
 * has a tag.
 */
import { expect, test } from 'vitest'
import { FileMetadata } from './FileMetadata'

/**
 * Rows may leave out trailing values, which become null like an absent header.
 */
const version = ([etag, lastModified]: (string | null)[]) => new FileMetadata(etag ?? null, lastModified ?? null)
/**
 * Has 16 digits, the fewest for which a tag's case is ignored; "Short" keeps its case.
 */
const hex = 'ABCDEF0123456789'

test.each([
  ['etag-match', ['"a"'], ['"a"', 'another date']],
  ['etag-match', [`"${hex}-2"`], [` ${hex.toLowerCase()}-2 `]],
  ['etag-match', [`W/"${hex}"`], [`W/ "${hex.toLowerCase()}"`]],
  ['etag-changed', ['"a"'], ['W/"a"']],
  ['etag-changed', ['"Short"'], ['"short"']],
  ['etag-availability-changed', ['"a"', 'date'], [null, 'date']],
  ['last-modified-match', ['""', 'date'], [null, ' date ']],
  ['last-modified-changed', [null, 'date'], [null, '']],
  ['last-modified-availability-changed', [null, 'date'], []],
  ['no-version-headers', [], []],
])('%s: %j on the server, %j on the phone', (reason, remote, local) => {
  expect(version(remote).differenceReason(version(local))).toBe(reason)
  // Holds for the reasons in this table; 'missing-local-metadata' also means different but ends
  // otherwise.
  expect(version(remote).isDifferentFrom(version(local))).toBe(reason.endsWith('changed'))
})

test.each([
  ['etag:W/"a"', ['W/"a"', 'date']],
  ['last-modified:date', [' ', ' date ']],
  ['', [null, ' ']],
])('the key of a version: %s', (key, values) => {
  expect(version(values).versionKey).toBe(key)
})
