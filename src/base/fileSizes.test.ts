import { expect, test } from 'vitest'
import { formatFileSize, formatSize } from './fileSizes'

test.each([
  [0, { value: 0, unit: 'B' }, '0 Bytes'],
  [1023, { value: 1023, unit: 'B' }, '1023 Bytes'],
  [1536, { value: 1.5, unit: 'KB' }, '1.5 KB'],
  [1024 ** 2, { value: 1, unit: 'MB' }, '1.0 MB'],
  [1024 ** 3, { value: 1, unit: 'GB' }, '1.0 GB'],
  [1024 ** 5, { value: 1024, unit: 'TB' }, '1048576.0 GB'],
])('%i bytes', (bytes, size, text) => {
  expect(formatSize(bytes)).toEqual(size)
  expect(formatFileSize(bytes)).toBe(text)
})
