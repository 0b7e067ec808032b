import { expect, test } from 'vitest'
import { isTaken } from './ApiDatabase'
import { workFor } from './asking'
import { openTestDatabase } from './testing'

test('a transaction holds together whatever is asked while it goes on, and nothing else', async () => {
  const db = await openTestDatabase()
  const add = (username: string) => db.sql`insert into accounts ${db.sql({ username })}`
  const names = async () =>
    (await db.sql<{ username: string }[]>`select username from accounts`).map((row) => row.username)
  const failing = db.transaction(async () => {
    await add('anna')
    await db.transaction(() => add('ben'))
    expect(await names()).toEqual(['anna', 'ben'])
    throw new Error('no')
  })
  await Promise.all([expect(failing).rejects.toThrow('no'), add('carl')])
  expect(await names()).toEqual(['carl'])
  expect(await add('Carl').then(() => false, isTaken)).toBe(true)
})

test('only one at a time has a lock', async () => {
  const db = await openTestDatabase()
  const count = async () => (await db.sql`select from accounts`).length
  const addFirst = () =>
    db.transaction(async () => {
      await db.lock('first')
      if ((await count()) === 0) await db.sql`insert into accounts default values`
    })
  await Promise.all([addFirst(), addFirst(), addFirst()])
  expect(await count()).toBe(1)
})

test('a network that asks for much doesn’t hold up another one, whether it asks for rows or for transactions', async () => {
  const db = await openTestDatabase()
  const answered: string[] = []
  const ask = (network: string, index: number) =>
    workFor({ network, account: '', isNamed: false }, async () => {
      const question = async () => void (await db.sql`select ${index}::int`)
      await (index % 2 ? question() : db.transaction(question))
      answered.push(network)
    })
  const flood = Array.from({ length: 300 }, (_, index) => ask('stranger', index))
  await Promise.all([...flood, ask('learner', 0), ask('learner', 1)])
  expect(answered.lastIndexOf('learner')).toBeLessThan(100)
})

test('whoever has a long list may ask for something of each of its items at once', async () => {
  const db = await openTestDatabase()
  const asker = { network: 'home', account: 'anna', isNamed: true }
  const ask = (item: number) => workFor(asker, () => db.sql<{ item: number }[]>`select ${item}::int as item`)
  const answers = await Promise.all(Array.from({ length: 1000 }, (_, item) => ask(item)))
  expect(answers.at(-1)).toEqual([{ item: 999 }])
})

test('learners and the services of their project have no way to what the API server keeps', async () => {
  const db = await openTestDatabase()
  for (const role of ['anon', 'authenticated', 'service_role']) {
    const read = db.transaction(async () => {
      await db.sql`select set_config('role', ${role}, true)`
      await db.sql`select * from api.accounts`
    })
    await expect(read).rejects.toThrow('permission denied for schema api')
  }
})

test('no sign that a phone can send keeps a text out', async () => {
  const db = await openTestDatabase()
  const text = 'a\0b \ud83d \ud83d\ude00'
  const kept = 'ab \ufffd \ud83d\ude00'
  expect(
    await db.sql`select ${text}::text as text, ${db.sql.json({ text })}::jsonb as json, ${[text]}::text[] as list`,
  ).toEqual([{ text: kept, json: { text: kept }, list: [kept] }])
})
