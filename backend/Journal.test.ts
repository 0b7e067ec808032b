/*
 * Runs forget on a real file in a temporary folder while another line is added, then reads back
 * what is left.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as turn } from 'node:timers/promises'
import { afterAll, expect, test } from 'vitest'
import { Journal } from './Journal'

const folder = mkdtempSync(join(tmpdir(), 'journal-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('keeps each line, however long the file is, but nothing of an account that is deleted', async () => {
  const file = join(folder, 'long.jsonl')
  const journal = new Journal(file)
  const read = () =>
    readFileSync(file, 'utf8')
      .split('\n')
      .filter(Boolean)
      .map((text) => JSON.parse(text))
  // About 120 kB each and 3.6 MB together, so the file is read in four pieces, whose borders fall
  // within lines.
  const lines = Array.from({ length: 30 }, (_, number) => ({
    account: `a${number % 2}`,
    text: '学'.repeat(40_000 + number),
  }))
  for (const line of lines) journal.add(line)
  const isForgotten = journal.forget(['a1', 'a2'])
  await turn()
  const late = { account: 'a0', text: 'Who comes meanwhile stays.' }
  // The file is still being read here. Since forget reads on to its end, this line gets into the
  // new file before the rename.
  journal.add(late)
  await isForgotten
  expect(read()).toEqual([...lines.filter(({ account }) => account === 'a0'), late])
})
