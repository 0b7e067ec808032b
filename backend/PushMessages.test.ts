/*
 * Runs PushMessages with a function in place of the real sending, which notes what would go out.
 * Messages are written into the hosted project's table or come from a stub; sendNew fetches them
 * and passes them on to the phones in the database. The project is started once, while each test
 * opens a database of its own.
 */
import { randomUUID } from 'node:crypto'
import postgres, { type Sql } from 'postgres'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Account, Accounts } from './accounts/Accounts'
import { Hosted } from './hosted/Hosted'
import { type HostedProject, startProject } from './hosted/startProject'
import { PushMessages } from './PushMessages'
import { openTestDatabase } from './testing'

let project: HostedProject // of its own: the backends of other tests would send the messages
let hosted: Hosted
let sql: Sql
beforeAll(async () => {
  project = await startProject()
  hosted = new Hosted(project)
  sql = postgres(project.databaseUrl, { fetch_types: false })
})
afterAll(async () => {
  await sql.end()
  await hosted.close()
})

/** Ids are given when messages are written, not when their transactions end: so a lower one may come after a higher one. */
const write = (id: number, title: string, userId: string | null = null) => sql`
  insert into public.system_notifications (id, title, user_id) overriding system value values (${id}, ${title}, ${userId})`

const phoneOf = (name: string) => ({ endpoint: `https://fcm.googleapis.com/${name}`, keys: { p256dh: '', auth: '' } })

test('new messages reach the phones that they are for, once, also with two servers', async () => {
  const db = await openTestDatabase()
  const accounts = new Accounts(db)
  const open = async (name: string) =>
    accounts.change(await accounts.ofDevice(name), { supabaseUserId: (await hosted.openSession(name)).user.id })
  const [anna, ben, cleo] = [await open('anna'), await open('ben'), await open('cleo')]
  const sent: string[] = []
  // Both servers share the database and this list, so a message that both sent would be in it
  // twice.
  const start = () =>
    new PushMessages(db, hosted, async ({ endpoint }, text) => {
      sent.push(`${endpoint.split('/').at(-1)}: ${JSON.parse(String(text)).title}`)
      // A push service answers 410 when a subscription is gone. The attempt is noted before it
      // fails, so Ben still shows up once.
      if (endpoint.endsWith('ben')) throw Object.assign(new Error(), { statusCode: 410 })
      return { statusCode: 201, body: '', headers: {} }
    })
  const [one, other] = [start(), start()]
  const sendNew = async () => {
    // Both ask at the same time, so the order of sending is open, hence the sorting. The splice
    // empties the list for the next round.
    await Promise.all([one.sendNew(), other.sendNew()])
    return sent.splice(0).sort()
  }
  // It is fetched before anybody subscribes, so phones that come later don't get it.
  await write(7, 'Old news')
  await sendNew()
  expect(await one.subscribe(anna, phoneOf('anna'))).toBeTruthy()
  expect(await other.subscribe(ben, phoneOf('ben'))).toBeTruthy()
  expect(await sendNew()).toEqual([])
  await write(10, 'For Anna', anna.supabaseUserId)
  await write(11, 'For everybody')
  expect(await sendNew()).toEqual(['anna: For Anna', 'anna: For everybody', 'ben: For everybody'])
  // 10 and 11 are out already: remembering just the highest id would skip this one.
  await write(9, 'Written slowly')
  expect(await sendNew()).toEqual(['anna: Written slowly']) // Ben's phone is no longer there
  expect(await sendNew()).toEqual([])

  await accounts.moveInto(anna, cleo)
  await write(12, 'For Cleo', cleo.supabaseUserId)
  await write(13, 'Later')
  // Anna's phone went along to Cleo's account but kept its address, so it still shows up as anna.
  expect(await sendNew()).toEqual(['anna: For Cleo', 'anna: Later'])
  await accounts.remove(cleo)
  await write(14, 'Too late')
  expect(await sendNew()).toEqual([])
  // A push subscription is bound to the key it was made with, and either server may have to send
  // to it.
  expect(await one.publicKey()).toBe(await other.publicKey())
  for (const push of [one, other]) push.close()
})

test('a message to everybody reaches each phone once, not all at the same time', async () => {
  const db = await openTestDatabase()
  const { id } = await new Accounts(db).ofDevice('phone')
  await db.sql`
    insert into push_phones select 'phone ' || number, ${id}, jsonb_build_object('endpoint', number)
    from generate_series(1, 250) as number`
  const sent: string[] = []
  let atOnce = 0
  let mostAtOnce = 0
  const message = { id: 1, user_id: null, title: 'New', content: null }
  const push = new PushMessages(db, { ask: async () => [message] }, async ({ endpoint }) => {
    mostAtOnce = Math.max(mostAtOnce, ++atOnce)
    // The question takes a moment, so other sends can begin meanwhile and mostAtOnce sees them
    // overlap.
    await db.sql`select 1`
    atOnce--
    sent.push(endpoint)
    return { statusCode: 201, body: '', headers: {} }
  })
  await push.sendNew()
  expect([sent.length, new Set(sent).size]).toEqual([250, 250])
  expect(mostAtOnce).toBeLessThan(250)
  push.close()
})

// In turn: no TLS, an IP address, a host that merely contains googleapis.com, and no URL at all.
test.each(['http://fcm.googleapis.com/a', 'https://127.0.0.1/a', 'https://googleapis.com.evil.test/', 'no address'])(
  'nothing is ever sent to %s',
  async (endpoint) => {
    const push = new PushMessages(await openTestDatabase(), { ask: async () => [] })
    expect(await push.subscribe({ id: randomUUID() } as Account, { ...phoneOf('anna'), endpoint })).toBeUndefined()
    push.close()
  },
)
