import { once } from 'node:events'
import { connect, type Socket } from 'node:net'
import { PGlite } from '@electric-sql/pglite'
import postgres, { type Sql } from 'postgres'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { openGateway } from './gateway'

let db: PGlite
let gateway: Awaited<ReturnType<typeof openGateway>>
let address: string
let anna: Sql
let ben: Sql
const sockets: Socket[] = []

beforeAll(async () => {
  db = await PGlite.create()
  gateway = await openGateway(async () => db, 'secret')
  db.onNotification((channel, content) => gateway.tell(channel, content))
  address = `postgres://api:secret@127.0.0.1:${gateway.port}/postgres?prepare=false&max=4`
  await db.exec(
    'create schema a; create schema b; create table a.notes (id int primary key); create table b.notes (id text)',
  )
  const socket = () => {
    const opened = connect(gateway.port, '127.0.0.1')
    sockets.push(opened)
    return opened
  }
  anna = postgres(address, { connection: { search_path: 'a' }, fetch_types: false, socket })
  ben = postgres(address, { connection: { search_path: 'b' }, fetch_types: false })
})
beforeEach(() => db.exec('truncate a.notes, b.notes') as never)
afterAll(async () => {
  await Promise.all([anna.end(), ben.end()])
  gateway.close()
  await db.close()
})

test('many clients, and those within, never see a transaction of another one that is still open', async () => {
  const add = (id: number) =>
    anna.begin(async (sql) => {
      await sql`insert into notes values (${id})`
      await sql`insert into notes values (${-id})`
    })
  const counts = async () => {
    const { rows } = await db.query<{ count: number }>('select count(*)::int from a.notes')
    return rows[0]?.count ?? 0
  }
  const ids = Array.from({ length: 50 }, (_, index) => index + 1)
  const answers = await Promise.all(
    ids.flatMap((id) => [add(id), counts(), ben`insert into notes values (${`b${id}`})`]),
  )
  const seen = answers.filter((answer) => typeof answer === 'number')
  expect(seen.filter((count) => count % 2 !== 0)).toEqual([])
  expect([await counts(), (await ben`select * from notes`).length]).toEqual([100, 50])
})

test('a refused question harms none that came with it or follows', async () => {
  const outcome = (question: Promise<unknown>) => question.then(() => 'ok').catch(({ code }) => code)
  await anna`insert into notes values (1)`
  const failing = anna.begin(async (sql) => {
    await sql`insert into notes values (2)`
    await sql`insert into notes values (${1})`
  })
  const questions = [anna`selec`, anna`select 1 / ${0}::int`, anna`select * from nothing`, failing, anna`select 1`]
  expect(await Promise.all(questions.map(outcome))).toEqual(['42601', '22012', '42P01', '23505', 'ok'])
  expect(await anna`select id from notes`).toEqual([{ id: 1 }])
})

test('what a client had begun when it went is undone', async () => {
  const leaving = anna.begin(async (sql) => {
    await sql`insert into notes values (${3})`
    for (const socket of sockets) socket.destroy()
    await sql`select 1`
  })
  await expect(leaving).rejects.toThrow()
  expect(await ben`select * from a.notes`).toEqual([])
})

test('notifications reach every client, whoever sends them', async () => {
  const heard: string[] = []
  await anna.listen('news', (text) => heard.push(text))
  await ben.notify('news', 'from Ben')
  await db.query("select pg_notify('news', 'from within')")
  await expect.poll(() => heard).toEqual(['from Ben', 'from within'])
})

test('nobody gets in without the password', async () => {
  const stranger = postgres(address.replace('secret', 'guess'), { max: 1 })
  await expect(stranger`select 1`).rejects.toMatchObject({ code: '28P01' })
  const silent = connect(gateway.port, '127.0.0.1')
  silent.end(Buffer.from('GET / HTTP/1.1\r\n\r\n'))
  await once(silent, 'close')
  await stranger.end()
})
