/*
 * Checks on real files that `keepNewest` goes by the time of change and that a total equal to the
 * limit still fits.
 */
import { mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { keepNewest } from './keepNewest'

test('the oldest files make room for the others', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-newest-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const [age, name] of ['new', 'old', 'older'].entries()) {
    writeFileSync(join(folder, name), '12345')
    // The times become 1000, 999 and 998 seconds. Counted from the newest, the bytes are 5, 10 and
    // 15, so only `older` exceeds 10.
    utimesSync(join(folder, name), 1000 - age, 1000 - age)
  }
  await keepNewest(folder, 10)
  expect(readdirSync(folder).sort()).toEqual(['new', 'old'])
})
