import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { Account } from '../accounts/Accounts'
import { ArticleShelves } from './ArticleShelves'

const folder = mkdtempSync(join(tmpdir(), 'tavrino-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a play that is reported again after a restart is not counted again', () => {
  const start = () => new ArticleShelves(folder, { release() {} }, { whyClosed: () => undefined, forgetItem() {} })
  const learner = { id: 'anna' } as Account
  expect(start().addPlay(learner, 'article', 'first')).toBe(true)
  const restarted = start()
  expect(restarted.addPlay(learner, 'article', 'first')).toBe(false)
  expect(restarted.addPlay(learner, 'article', 'second')).toBe(true)
  expect(restarted.countPlays(learner, 'article')).toBe(2)
})
