/*
 * Works on the browser's real database and encryption, emptied before each test. Separate
 * instances play other tabs or a new start: they share what is stored, but no memory.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { BrowserSecrets } from './Secrets'

beforeEach(() => new BrowserSecrets().clear())

test('what was kept can be read after a new start', async () => {
  const secrets = new BrowserSecrets()
  await Promise.all([secrets.setItem('a', 'token 你好'), secrets.setItem('b', 'other')]) // both need the first key
  const next = new BrowserSecrets()
  expect([await next.getItem('a'), await next.getItem('b'), await next.getItem('c')]).toEqual([
    'token 你好',
    'other',
    null,
  ])
  await next.removeItem('a')
  expect(await secrets.getItem('a')).toBeNull()
})

test('a text that is kept after another tab has deleted everything can be read later', async () => {
  const [tab, other] = [new BrowserSecrets(), new BrowserSecrets()]
  await tab.setItem('a', 'old')
  await other.clear()
  // The key went with everything else, so this has to make a new one; sealed with a remembered
  // key, the text would read as null.
  await tab.setItem('a', 'new')
  expect(await new BrowserSecrets().getItem('a')).toBe('new')
})

test('what was kept can still be read when the phone has closed the database', async () => {
  const open = vi.spyOn(indexedDB, 'open')
  onTestFinished(() => open.mockRestore())
  const secrets = new BrowserSecrets()
  await secrets.setItem('a', 'token')
  const database: IDBDatabase = open.mock.results[0]?.value.result
  database.close()
  // A script's own `close()` fires no such event, so it is sent by hand to make the instance
  // forget the dead connection.
  database.dispatchEvent(new Event('close'))
  expect(await secrets.getItem('a')).toBe('token')
})
