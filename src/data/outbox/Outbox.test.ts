/*
 * Puts letters of several learners into an outbox and checks which of them reach a fake server, in
 * which order and how often. `open` builds the outbox over test databases and preferences; a test
 * changes `server` and `learner` to make deliveries fail or the learner leave, also in the middle
 * of a sending. Retries hang on the fake clock, so where a test doesn't advance it, only an
 * explicit `send` delivers.
 */
import { string } from 'valibot'
import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { record } from '#/base/schema'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import type { Remote } from '#/platform/remote'
import { Outboxes } from './Outboxes'

const schema = record({ by: string(), text: string() })

async function open(stored: unknown[] = []) {
  const { databases, preferences } = await openTestDatabases()
  preferences.setJson('letters', stored)
  const { itemTable } = databases.waitingDB
  const sent: string[] = []
  // `onLetter` runs before the answer is decided, so a test can change the learner or add an item
  // while a delivery is on its way.
  const server = { isAway: false, refused: '', onLetter: async () => {} }
  const learner = { name: 'anna' }
  const clock = new FakeClock()
  /** As a start of the app makes it. */
  const start = () =>
    new Outboxes(preferences, itemTable as unknown as Remote<LocalDatabases>['waitingDB']['itemTable'], clock).open({
      key: 'letters',
      schema,
      getOwner: ({ by }) => by || null,
      getLearner: () => learner.name,
      deliver: async (letters) => {
        await server.onLetter()
        if (server.isAway) return 'unreached'
        if (letters.some(({ text }) => text === server.refused)) return 'refused'
        sent.push(...letters.map(({ text }) => text))
        return 'taken'
      },
      partSize: 2,
      capacity: 4,
    })
  return { clock, outbox: start(), start, preferences, itemTable, learner, sent, server }
}

test('each item goes once, also when another says the same or comes in the middle', async () => {
  const { outbox, preferences, sent, server } = await open()
  for (const text of ['hello', 'hello', 'hello']) void outbox.add({ by: 'anna', text })
  server.onLetter = async () => {
    // Replaced first, so that only one delivery adds a letter. Waiting for `add` in here works
    // because filing has a queue apart from that of `send`.
    server.onLetter = async () => {}
    await outbox.add({ by: 'anna', text: 'late' })
  }
  expect(await Promise.all([outbox.send(), outbox.send()])).toEqual([true, true])
  expect(sent).toEqual(['hello', 'hello', 'hello', 'late'])
  // With nothing left the key itself is gone, it doesn't hold an empty list.
  expect([preferences.keys(), await outbox.getItems()]).toEqual([[], []])
})

test('a damaged or refused item costs only itself, and what is taken back is not sent', async () => {
  const letters = ['bad', 'good', 'regretted', 'fine'].map((text) => ({ by: 'anna', text }))
  const { outbox, preferences, learner, sent, server } = await open([{ by: 'anna' }, ...letters])
  // The pair of "bad" and "good" is refused, then each goes alone: "bad" is refused again and
  // dropped, "good" and "fine" are taken.
  server.refused = 'bad'
  await outbox.withdraw(({ text }) => text === 'regretted')
  await outbox.add({ by: 'ben', text: 'his' })
  expect(await outbox.send()).toBe(true)
  expect(sent).toEqual(['good', 'fine'])
  learner.name = 'ben'
  expect(await outbox.getItems()).toEqual([{ by: 'ben', text: 'his' }])
  expect(preferences.get('letters_unreadable')).toContain('{"by":"anna"},')
})

test('what is on its way when another learner comes waits for its own one', async () => {
  const { outbox, learner, sent, server } = await open()
  await outbox.add({ by: 'anna', text: 'hers' })
  // Ben is there when this refusal arrives, so it must not count: acting on it would remove anna's
  // letter for good.
  server.refused = 'hers'
  server.onLetter = async () => {
    learner.name = 'ben'
  }
  await outbox.send()
  server.onLetter = async () => {}
  server.refused = ''
  learner.name = 'anna'
  expect(await outbox.send()).toBe(true)
  expect(sent).toEqual(['hers'])
})

test('nothing goes out for a learner who leaves in the moment in which it is read', async () => {
  const { outbox, learner, itemTable, sent } = await open()
  await outbox.add({ by: 'anna', text: 'hers' })
  const read = itemTable.getAll.bind(itemTable)
  vi.spyOn(itemTable, 'getAll').mockImplementationOnce(async (...question) => {
    const items = await read(...question)
    // Ben comes after anna's letter was read but before it is delivered. The sending starts over
    // for ben, who has nothing waiting, hence the true.
    learner.name = 'ben'
    return items
  })
  expect([await outbox.send(), sent]).toEqual([true, []])
  learner.name = 'anna'
  expect([await outbox.send(), sent]).toEqual([true, ['hers']])
})

test('outlives a browser that forgets its preferences, and a database that another tab has', async () => {
  const { outbox, start, preferences, itemTable, sent } = await open()
  await outbox.add({ by: 'anna', text: 'first' })
  // "first" is in the database by now, so this loses nothing. "second" will only be noted, which
  // is enough for `add` to return true.
  preferences.values.clear()
  const add = vi.spyOn(itemTable, 'add').mockRejectedValue(new Error('The databases are open in another tab'))
  expect(await outbox.add({ by: 'anna', text: 'second' })).toBe(true)
  expect(await outbox.send()).toBe(false)
  add.mockRestore()
  // A new outbox over the same storage files the noted "second" behind "first" and sends both.
  expect(await start().send()).toBe(true)
  expect(sent).toEqual(['first', 'second'])
})

test('what could not be delivered is tried again, and so is what another tab has to send', async () => {
  const { clock, outbox, preferences, sent, server } = await open()
  server.isAway = true
  await outbox.add({ by: 'anna', text: 'first' })
  expect(await outbox.send()).toBe(false)
  server.isAway = false
  // The clock only sets off the retry; the reading and delivering that follow end a little later,
  // hence the `waitFor`.
  await clock.advance(5000)
  await vi.waitFor(() => expect(sent).toEqual(['first']))
  preferences.setElsewhere('letters', JSON.stringify([{ by: 'anna', text: 'second' }]))
  await clock.advance(5000)
  await vi.waitFor(() => expect(sent).toEqual(['first', 'second']))
})

test('what was done before there was an account belongs to the first one, and the oldest items make room', async () => {
  const { outbox, learner, sent } = await open()
  await outbox.add({ by: 'carl', text: 'of somebody who was here before' })
  learner.name = ''
  for (const text of ['1', '2', '3', '4', '5']) await outbox.add({ by: '', text })
  // Without a learner nothing can go out, and that doesn't count as something that has to wait.
  expect(await outbox.send()).toBe(true)
  learner.name = 'anna'
  // Five came for a capacity of four, so "1" is gone. From this reading on the rest are anna's,
  // and ben sends none of them.
  expect(await outbox.getItems()).toHaveLength(4)
  learner.name = 'ben'
  await outbox.send()
  expect(sent).toEqual([])
  learner.name = 'anna'
  await outbox.send()
  expect(sent).toEqual(['2', '3', '4', '5'])
  learner.name = 'carl'
  // Carl's letter neither took room from the others nor went to anna.
  expect(await outbox.getItems()).toHaveLength(1)
})
