/*
 * Lets one Neighbours tell and three listen into the same list, which then shows who heard what
 * and in which order.
 */
import { expect, test } from 'vitest'
import { Neighbours } from './Neighbours'
import { openTestDatabase } from './testing'

test('other servers hear what one tells in its order, however long it is, and no other database does', async () => {
  const [db, elsewhere] = [await openTestDatabase(), await openTestDatabase()]
  const heard: string[] = []
  const open = async (name: string, database = db) => {
    const neighbours = new Neighbours(database)
    neighbours.hear<string>('news', (text) => heard.push(`${name}: ${text}`))
    await neighbours.open()
    return neighbours
  }
  const [one] = [await open('one'), await open('two'), await open('stranger', elsewhere)]
  // These are 55,000 bytes in UTF-8 and about 73,000 letters in Base64, so it takes at least ten
  // parts of 7900.
  const long = '你好 😀'.repeat(5000)
  const texts = ['1', long, '2', long, '', '3']
  for (const text of texts) one.tell('news', text)
  // It has no listener, so it is dropped without disturbing what follows.
  one.tell('what nobody listens to', '4')
  one.tell('news', 'end')
  await expect.poll(() => heard.at(-1)).toBe('two: end')
  expect(heard).toEqual([...texts, 'end'].map((text) => `two: ${text}`))
})
