import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { hasPostgres, startPostgres } from '../scripts/startPostgres'
import { readUser, signIn } from './ask'
import { connect } from './hosted/connect'
import { StandInModel } from './language/StandInModel'
import { root } from './settings'

interface Server {
  readonly url: string
  readonly process: ChildProcess
}

/** API servers in processes of their own, on a Postgres that is all they share. */
describe.skipIf(!hasPostgres)('two servers on one Postgres', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-cluster-'))
  const model = new StandInModel()
  let database: Awaited<ReturnType<typeof startPostgres>>
  let one: Server
  let other: Server

  async function start(name: string): Promise<Server> {
    const options = { folder: join(folder, name), isRecording: false, languageServers: { chat: await model.start() } }
    const program = `import('./backend/server.ts')
      .then(({ startBackend }) => startBackend(${JSON.stringify(options)}))
      .then(({ url }) => console.log(url))`
    const process = spawn('node', ['--import', 'tsx', '--eval', program], {
      cwd: root,
      env: { ...globalThis.process.env, TAVRINO_DATA_URL: '', TAVRINO_DATABASE_URL: database.url },
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    const [url] = await Promise.race([once(process.stdout, 'data'), once(process, 'exit')])
    return { url: String(url).trim(), process }
  }

  beforeAll(async () => {
    database = await startPostgres()
    ;[one, other] = await Promise.all([start('one'), start('other')])
  })
  afterAll(async () => {
    for (const { process } of [one, other]) process.kill('SIGKILL')
    model.close()
    await database.close()
    rmSync(folder, { recursive: true })
  })

  test('a learner is known on both, with all that was learned', async () => {
    const token = await signIn(one)
    expect(await readUser(other, token)).toMatchObject({ id: (await readUser(one, token)).id })
    const [here, there] = [await connect(one, 'phone'), await connect(other, 'phone')]
    await here.client.from('user_word_learning_status').insert({ word: 'apple' })
    expect((await there.client.from('user_word_learning_status').select('word')).data).toEqual([{ word: 'apple' }])
  })
})
