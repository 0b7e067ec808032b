import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { type Account, Accounts } from './accounts/Accounts'
import { PushMessages } from './PushMessages'
import { openTestDatabase } from './testing'

const phoneOf = (name: string) => ({ endpoint: `https://fcm.googleapis.com/${name}`, keys: { p256dh: '', auth: '' } })

test('new messages reach the phones that they are for, once, also with two servers', async () => {
  const db = await openTestDatabase()
  const accounts = new Accounts(db)
  const open = async (name: string) => accounts.change(await accounts.ofDevice(name), { supabaseUserId: randomUUID() })
  const [anna, ben, cleo] = [await open('anna'), await open('ben'), await open('cleo')]
  const messages = [{ id: 7, user_id: null as string | null, title: 'Old news', content: null }]
  const sent: string[] = []
  const start = () =>
    new PushMessages(
      db,
      {
        async ask(path) {
          const after = /id=gt\.(\d+)/.exec(path)?.[1]
          return messages.filter(({ id }) => id > Number(after ?? 0))
        },
      },
      async ({ endpoint }, text) => {
        sent.push(`${endpoint.split('/').at(-1)}: ${JSON.parse(String(text)).title}`)
        if (endpoint.endsWith('ben')) throw Object.assign(new Error(), { statusCode: 410 })
        return { statusCode: 201, body: '', headers: {} }
      },
    )
  const [one, other] = [start(), start()]
  const sendNew = async () => {
    await Promise.all([one.sendNew(), other.sendNew()])
    return sent.splice(0).sort()
  }
  expect(await one.subscribe(anna, phoneOf('anna'))).toBeTruthy()
  expect(await other.subscribe(ben, phoneOf('ben'))).toBeTruthy()
  expect(await sendNew()).toEqual([])
  messages.push({ id: 8, user_id: anna.supabaseUserId, title: 'For Anna', content: null })
  messages.push({ id: 9, user_id: null, title: 'For everybody', content: null })
  expect(await sendNew()).toEqual(['anna: For Anna', 'anna: For everybody', 'ben: For everybody'])
  expect(await sendNew()).toEqual([])

  await accounts.moveInto(anna, cleo)
  messages.push({ id: 10, user_id: cleo.supabaseUserId, title: 'For Cleo', content: null })
  messages.push({ id: 11, user_id: null, title: 'Later', content: null })
  expect(await sendNew()).toEqual(['anna: For Cleo', 'anna: Later']) // Ben's phone is no longer there
  await accounts.remove(cleo)
  messages.push({ id: 12, user_id: null, title: 'Too late', content: null })
  expect(await sendNew()).toEqual([])
  expect(await one.publicKey()).toBe(await other.publicKey())
  for (const push of [one, other]) push.close()
})

test('a message to everybody reaches each phone once, not all at the same time', async () => {
  const db = await openTestDatabase()
  const { id } = await new Accounts(db).ofDevice('phone')
  await db.sql`
    insert into push_phones select 'phone ' || number, ${id}, jsonb_build_object('endpoint', number)
    from generate_series(1, 250) as number`
  const messages = [{ id: 1, user_id: null, title: 'Old', content: null }]
  const sent: string[] = []
  let atOnce = 0
  let mostAtOnce = 0
  const push = new PushMessages(db, { ask: async () => messages }, async ({ endpoint }) => {
    mostAtOnce = Math.max(mostAtOnce, ++atOnce)
    await db.sql`select 1`
    atOnce--
    sent.push(endpoint)
    return { statusCode: 201, body: '', headers: {} }
  })
  await push.sendNew()
  messages.splice(0, 1, { id: 2, user_id: null, title: 'New', content: null })
  await push.sendNew()
  expect([sent.length, new Set(sent).size]).toEqual([250, 250])
  expect(mostAtOnce).toBeLessThan(250)
  push.close()
})

test.each(['http://fcm.googleapis.com/a', 'https://127.0.0.1/a', 'https://googleapis.com.evil.test/', 'no address'])(
  'nothing is ever sent to %s',
  async (endpoint) => {
    const push = new PushMessages(await openTestDatabase(), { ask: async () => [] })
    expect(await push.subscribe({ id: randomUUID() } as Account, { ...phoneOf('anna'), endpoint })).toBeUndefined()
    push.close()
  },
)
