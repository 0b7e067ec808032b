import { string } from 'valibot'
import { expect, test } from 'vitest'
import { record } from '#/base/schema'
import { FakePreferences } from '#/platform/Preferences'
import { Outbox } from './Outbox'

const schema = record({ by: string(), text: string() })

function open(stored: unknown[] = []) {
  const preferences = new FakePreferences({ letters: JSON.stringify(stored) })
  const sent: string[] = []
  const server = { refused: '', onLetter: () => {} }
  const outbox = new Outbox(preferences, {
    key: 'letters',
    schema,
    getOwner: ({ by }) => by,
    getLearner: () => 'anna',
    deliver: async (letters) => {
      server.onLetter()
      if (letters.some(({ text }) => text === server.refused)) return 'refused'
      sent.push(...letters.map(({ text }) => text))
      return 'taken'
    },
    partSize: 2,
    capacity: 4,
  })
  return { outbox, preferences, sent, server }
}

test('each item goes once, also when another says the same or comes in the middle', async () => {
  const { outbox, preferences, sent, server } = open()
  for (const text of ['hello', 'hello', 'hello']) outbox.add({ by: 'anna', text })
  server.onLetter = () => {
    server.onLetter = () => {}
    outbox.add({ by: 'anna', text: 'late' })
  }
  expect(await Promise.all([outbox.send(), outbox.send()])).toEqual([true, true])
  expect(sent).toEqual(['hello', 'hello', 'hello', 'late'])
  expect(preferences.keys()).toEqual([])
})

test('a damaged or refused item costs only itself, and what is taken back is not sent', async () => {
  const letters = ['bad', 'good', 'regretted', 'fine'].map((text) => ({ by: 'anna', text }))
  const { outbox, preferences, sent, server } = open([{ by: 'anna' }, ...letters, { by: 'ben', text: 'his' }])
  server.refused = 'bad'
  await outbox.withdraw(({ text }) => text === 'regretted')
  expect(await outbox.send()).toBe(true)
  expect(sent).toEqual(['good', 'fine'])
  expect(outbox.items).toEqual([{ by: 'ben', text: 'his' }])
  expect(preferences.get('letters_unreadable')).toContain('{"by":"anna"},')
})
