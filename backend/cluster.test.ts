import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { hasPostgres, startPostgres } from '../scripts/startPostgres'
import { ApiDatabase } from './ApiDatabase'
import { ask, readUser, send, signIn } from './ask'
import { TestPhone } from './coach/TestPhone'
import { connect } from './hosted/connect'
import { StandInModel } from './language/StandInModel'
import { root } from './settings'

/** An API server in a process of its own, which can be killed. */
interface Server {
  readonly url: string
  readonly process: ChildProcess
}

const folder = mkdtempSync(join(tmpdir(), 'tavrino-cluster-'))
const model = new StandInModel()
const hearing = await model.start()
const servers: Server[] = []

/** @param databaseUrl of the Postgres; without one, it has the embedded one in its folder. */
async function start(name: string, databaseUrl = ''): Promise<Server> {
  const places = { folder: join(folder, name), ...(databaseUrl && { filesAt: join(folder, 'files') }) }
  const options = { ...places, isOfTest: false, languageServers: { hearing } }
  const program = `import('./backend/server.ts')
    .then(({ startBackend }) => startBackend(${JSON.stringify(options)}))
    .then(({ url }) => console.log(url))`
  const child = spawn(process.execPath, ['--import', 'tsx', '--eval', program], {
    cwd: root,
    env: {
      ...process.env,
      TAVRINO_DATA_URL: '',
      TAVRINO_DATA_SECRET: '',
      TAVRINO_DATABASE_URL: databaseUrl,
      TMPDIR: folder, // what is killed clears up nothing
    },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const [url] = await Promise.race([once(child.stdout, 'data'), once(child, 'exit')])
  const server = { url: String(url).trim(), process: child }
  servers.push(server)
  return server
}

afterAll(async () => {
  for (const { process } of servers) process.kill('SIGKILL')
  model.close()
  rmSync(folder, { recursive: true })
})

async function createArticle(server: Server, token: string, text: string) {
  const json = { text, voice: '', vocabularyLevel: 'A1' }
  return ((await ask(server, 'POST', '/v3/learn/article/create', { token, json })).result as { id: string }).id
}
const find = async (server: Server, token: string, id: string) =>
  (await ask(server, 'GET', `/v4/learn/article/info?id=${id}`, { token })).result as {
    status: string
    audioUrl: string
  }

/** Kills a server that has much to do. What it had confirmed is there on the next one, which goes on with its work. */
async function expectNothingLost(server: Server, getNext: () => Promise<Server>) {
  const asked = model.answers.length
  const token = await signIn(server, 'new phone')
  const texts = ['One cat.', 'Two cats.', 'Three cats.', 'Four cats.'].map((text) => `${text} They sleep. `.repeat(10))
  const ids = await Promise.all(texts.map((text) => createArticle(server, token, text)))
  const phone = await TestPhone.connect(server, token)
  phone.speak('question', new Uint8Array(5000))
  await expect.poll(() => model.answers).toHaveLength(asked + 1)
  const late = await signIn(server, 'newer phone')
  server.process.kill('SIGKILL')

  const next = await getNext()
  expect((await readUser(next, late)).id).not.toBe((await readUser(next, token)).id)
  const again = await TestPhone.connect(next, token)
  await expect.poll(() => model.answers).toHaveLength(asked + 2)
  model.hear('Last year I go to Chengdu.')
  const answer = { streamRequestId: 'question', content: expect.stringContaining('I went to') }
  await expect.poll(() => again.replies().at(-1)).toMatchObject(answer)
  for (const id of ids) await expect.poll(() => find(next, token, id)).toMatchObject({ status: 'DONE' })
}

test('a server that is killed comes back with everything that it had confirmed, and goes on with its work', async () => {
  await expectNothingLost(await start('alone'), () => start('alone'))
})

describe.skipIf(!hasPostgres)('two servers on one Postgres', () => {
  let postgres: Awaited<ReturnType<typeof startPostgres>>
  let db: ApiDatabase
  let one: Server
  let other: Server

  beforeAll(async () => {
    postgres = await startPostgres()
    ;[one, other] = await Promise.all([start('one', postgres.url), start('other', postgres.url)])
    db = new ApiDatabase(postgres.url)
  })
  afterAll(async () => {
    other.process.kill('SIGKILL') // it would miss its database
    await db.close()
    await postgres.close()
  })

  test('a learner is known on both, with all that was learned', async () => {
    const token = await signIn(one)
    expect(await readUser(other, token)).toMatchObject({ id: (await readUser(one, token)).id })
    const [here, there] = [await connect(one, 'phone'), await connect(other, 'phone')]
    await here.client.from('user_word_learning_status').insert({ word: 'apple' })
    expect((await there.client.from('user_word_learning_status').select('word')).data).toEqual([{ word: 'apple' }])
  })

  test('an article that one makes is there on both, with its sound', async () => {
    const token = await signIn(one)
    const id = await createArticle(one, token, 'The old clock stopped.')
    await expect.poll(() => find(other, token, id)).toMatchObject({ status: 'DONE' })
    const { audioUrl } = await find(other, token, id)
    const sound = await fetch(audioUrl)
    expect([new URL(audioUrl).origin, sound.status, sound.headers.get('content-type')]).toEqual([
      other.url,
      200,
      'audio/mpeg',
    ])
  })

  test('what one was asked to say can be heard from the other', async () => {
    const token = await signIn(one)
    const wish = async (path: string) => (await ask(one, 'POST', path, { token, form: { text: path } })).result
    const { streamUrl } = (await wish('/v1/tts/stream/prepare')) as { streamUrl: string }
    const answers = [
      await send(other, 'GET', streamUrl.replace('/api', '')),
      await fetch(`${other.url}/assets-host/${await wish('/v2/tts/create')}`),
    ]
    for (const answer of answers) expect((await answer.arrayBuffer()).byteLength).toBeGreaterThan(1000)
  })

  test('what the coach says reaches phones on both, also after the database was away for a moment', async () => {
    const token = await signIn(one)
    const talk = async (from: 0 | 1, clientId: string) => {
      const phones = await Promise.all([one, other].map((server) => TestPhone.connect(server, token)))
      phones[from]?.say(clientId, 'Last year I go to Chengdu.')
      const reply = { streamRequestId: clientId, messageStatus: 'done', content: expect.stringContaining('I went to') }
      for (const phone of phones) await expect.poll(() => phone.replies().at(-1)).toMatchObject(reply)
      return phones
    }
    const phones = await talk(0, 'before')
    await db.sql`select pg_terminate_backend(pid) from pg_stat_activity where pid <> pg_backend_pid() and usename = current_user`
    // They come back, and ask for what they may have missed.
    for (const phone of phones) await expect.poll(() => phone.isOpen).toBe(false)
    await talk(1, 'after')
  })

  test('what only one may do is done by one server at a time', async () => {
    const another = new ApiDatabase(postgres.url)
    const steps: string[] = []
    const work = async () => {
      steps.push('begins')
      await db.sql`select pg_sleep(0.01)`
      steps.push('ends')
    }
    await Promise.all([db, another, db, another].map((database) => database.alone('join', work)))
    expect(steps).toEqual(Array.from({ length: 4 }, () => ['begins', 'ends']).flat())
    await another.close()
  })

  test('when one is killed in the midst of its work, the other one goes on with it, and nothing is lost', async () => {
    await expectNothingLost(one, async () => other)
  })
})
