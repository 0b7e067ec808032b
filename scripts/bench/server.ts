// Prints how long the server needs for what learners do most, among a hundred accounts and among a hundred thousand with a
// million messages.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ask, readUser, signIn } from '../../backend/ask'
import { type Backend, startBackend } from '../../backend/server'
import { measure, quantile } from './measure'

/**
 * By how much the median of a question may grow between the few accounts and the many.
 */
const mostLongerMs = 50
const messagesOfEach = 10
const messagesOfLearner = 1000
const rounds = Array.from({ length: 100 }, (_, round) => String(round))

/**
 * Gives messages only to accounts that have none. So each call serves the accounts added since the
 * last one, and the learner's thousand stay a thousand.
 */
async function addMessages({ db }: Backend, count: number) {
  await db.sql`
    insert into chat_messages (id, account_id, partner, topic, client_id, is_own, message_type, content, sent_at, message_status, is_open)
    select gen_random_uuid(), id, 'COACH', '', 'said ' || number, true, 'text', '"I went to Chengdu last year."', now(), 'send_succeed', false
    from accounts, generate_series(1, ${count}::int) as number
    where not exists (select from chat_messages where account_id = accounts.id)`
}

/** Adds accounts, each with a device, a session, an article and some messages. */
async function addAccounts(backend: Backend, count: number) {
  const { sql } = backend.db
  // A single statement, so that the new ids reach all four tables. Postgres carries out the
  // inserts into devices and sessions although nothing reads from them.
  await sql`
    with added as (insert into accounts (username) select '' from generate_series(1, ${count}::int) returning id),
      devices as (insert into devices select 'device ' || id, id from added),
      sessions as (insert into sessions select 'session ' || id, id, current_date from added)
    insert into articles (account_id, added_at, updated_at, made_at, status, title, voice, source)
    select id, now(), now(), now(), 'DONE', 'A walk', '', '{}' from added`
  await addMessages(backend, messagesOfEach)
  // Gives the planner statistics of the grown tables at once, instead of whenever autovacuum comes
  // by.
  await sql`analyze`
}

async function measureAll(backend: Backend) {
  const token = await signIn(backend, 'phone')
  await readUser(backend, token) // the hosted project knows the learner from now on
  const get = (path: string) => measure(rounds, () => ask(backend, 'GET', path, { token }))
  // The three are awaited in turn, so they don't slow each other down. The rounds have the same
  // names in every call; performance.now() makes the device a new one each time.
  return {
    'a new device signs in': await measure(rounds, (round) => signIn(backend, `${performance.now()} ${round}`)),
    'the list of articles': await get('/v4/learn/article/list'),
    'a page of a conversation': await get('/v2/im/dialogue/message/list?other=COACH'),
  }
}

const folder = mkdtempSync(join(tmpdir(), 'tavrino-bench-'))
const backend = await startBackend({ folder })
try {
  await signIn(backend, 'phone')
  // Has to come before addAccounts(): every account without messages gets as many as this call
  // says, and now the learner's is there but the hundred others aren't.
  await addMessages(backend, messagesOfLearner)
  await addAccounts(backend, 100)
  await measureAll(backend) // a server that has just started is slower
  const few = await measureAll(backend)
  const start = performance.now()
  // Ten steps of 10,000 accounts, each with 10 messages, make the million.
  for (let thousands = 0; thousands < 100; thousands += 10) await addAccounts(backend, 10_000)
  console.log(`100,000 accounts added in ${((performance.now() - start) / 1000).toFixed(0)} s.`)
  const many = await measureAll(backend)
  const table = Object.entries(few).map(([question, times]) => {
    const [before, after] = [quantile(times, 0.5), quantile(many[question as keyof typeof many], 0.5)]
    // The difference stays unrounded for the verdict: 50.4 ms is printed as 50 but is over the
    // limit.
    return { question, 'among 100': Math.round(before), 'among 100,000': Math.round(after), longer: after - before }
  })
  console.log('Half of the answers came within so many milliseconds:')
  console.table(table.map((row) => ({ ...row, longer: Math.round(row.longer) })))
  const isFastEnough = table.every(({ longer }) => longer <= mostLongerMs)
  console.log(isFastEnough ? 'Fast enough.' : `Too slow: more accounts may cost ${mostLongerMs} ms.`)
  process.exitCode = isFastEnough ? 0 : 1
} finally {
  // The backend has to let go of its files before the folder is removed.
  await backend.close()
  rmSync(folder, { recursive: true, force: true })
}
