import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type Backend, startBackend } from '../server'
import { settings } from '../settings'
import { connect } from './connect'
import { openDatabase } from './database'
import { Hosted } from './Hosted'
import { serve } from './server'

/** What a migration says that wants its rows to be told. */
const letters = `
  create table public.letters (
    id bigint generated always as identity primary key,
    user_id uuid references auth.users on delete cascade,
    title text not null
  );
  call private.give_to_learners('public.letters');
  create policy "for everybody" on public.letters for select to authenticated using (user_id is null);
  alter publication supabase_realtime add table public.letters;`

const keys = { publicKey: settings.TAVRINO_DATA_KEY, secretKey: 'secret' }
let project: Awaited<ReturnType<typeof serve>>
let hosted: Hosted
let backend: Backend

beforeAll(async () => {
  project = await serve(keys, undefined, async () => {
    const db = await openDatabase()
    await db.exec(letters)
    return db
  })
  const url = `http://127.0.0.1:${project.port}`
  hosted = new Hosted({ ...keys, url })
  vi.stubEnv('TAVRINO_DATA_URL', url).stubEnv('TAVRINO_DATA_SECRET', keys.secretKey)
  backend = await startBackend()
})
afterAll(async () => {
  vi.unstubAllEnvs()
  await backend.close()
  await project.close()
})

test('tells a learner of new rows that are the own ones or for everybody', async () => {
  const [anna, ben] = [await connect(backend), await connect(backend)]
  const heard: string[] = []
  const listen = ({ client }: typeof anna, name: string, filter?: string) =>
    new Promise<void>((resolve, reject) => {
      client
        .channel(name)
        .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'letters', filter }, ({ new: row }) =>
          heard.push(`${name}: ${row.title}`),
        )
        .subscribe((status, error) => (status === 'SUBSCRIBED' ? resolve() : reject(error ?? new Error(status))))
    })
  await listen(anna, 'anna, personal', `user_id=eq.${anna.userId}`)
  await listen(anna, 'anna, all')
  await listen(ben, 'ben, all')
  await hosted.ask('/rest/v1/letters', [
    { user_id: anna.userId, title: 'For Anna' },
    { user_id: null, title: 'For everybody' },
  ])
  await expect
    .poll(() => heard.toSorted())
    .toEqual(['anna, all: For Anna', 'anna, all: For everybody', 'anna, personal: For Anna', 'ben, all: For everybody'])

  await ben.client.auth.signOut({ scope: 'global' })
  const ends = heard.length
  await hosted.ask('/rest/v1/letters', { title: 'For those who are there' })
  await hosted.ask('/rest/v1/letters', { title: 'For them again' })
  await expect
    .poll(() => heard.slice(ends))
    .toEqual(['anna, all: For those who are there', 'anna, all: For them again'])
  await Promise.all([anna, ben].map(({ client }) => client.removeAllChannels()))
})

test('refuses countless wishes, for each of which every new row would be read again', async () => {
  const { client } = await connect(backend)
  const channel = client.channel('all')
  const wish = { event: 'INSERT', schema: 'public', table: 'letters' } as const
  for (let count = 0; count < 11; count++) channel.on('postgres_changes', wish, () => {})
  const status = await new Promise((resolve) => channel.subscribe(resolve))
  expect(status).toBe('CHANNEL_ERROR')
  await client.removeAllChannels()
})
