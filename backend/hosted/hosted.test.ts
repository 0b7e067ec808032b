import { randomUUID } from 'node:crypto'
import type { SupabaseClient } from '@supabase/supabase-js'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { type Backend, startBackend } from '../server'
import { connect } from './connect'

let backend: Backend
beforeAll(async () => {
  backend = await startBackend()
})
afterAll(() => backend.close())

describe('a session', () => {
  test('is refreshed with its newest token, or with the one before while that answer may have got lost', async () => {
    const { client, session, userId } = await connect(backend)
    const refresh = async (refresh_token: string) => (await client.auth.refreshSession({ refresh_token })).data.session
    const second = await refresh(session.refresh_token)
    expect(second?.user.id).toBe(userId)
    const secondAgain = await refresh(session.refresh_token)
    const third = await refresh(secondAgain?.refresh_token ?? '')
    expect(third?.user.id).toBe(userId)
    expect(await refresh(session.refresh_token)).toBeNull()
    expect(await refresh(second?.refresh_token ?? '')).toBeNull()
  })

  test('ends with the sign-out, and no other does', async () => {
    const device = randomUUID()
    const [ended, other] = [await connect(backend, device), await connect(backend, device)]
    expect(other.userId).toBe(ended.userId)
    expect((await ended.client.auth.signOut({ scope: 'local' })).error).toBeNull()
    const { error } = await other.client.auth.refreshSession({ refresh_token: ended.session.refresh_token })
    expect(error?.code).toBe('refresh_token_not_found')
    expect((await other.client.auth.getUser()).data.user?.id).toBe(other.userId)
  })
})

test('a learner sees and changes only the own rows', async () => {
  const [anna, ben] = [await connect(backend), await connect(backend)]
  const status = (client: SupabaseClient) => client.from('user_word_learning_status')
  expect((await status(anna.client).insert({ word: 'apple' })).status).toBe(201)
  expect((await status(ben.client).select()).data).toEqual([])
  expect((await status(ben.client).delete().eq('word', 'apple').select()).data).toEqual([])
  const forged = await status(ben.client).insert({ word: 'pear', user_id: anna.userId })
  expect(forged).toMatchObject({ status: 403, error: { code: '42501' } })
  expect((await status(anna.client).select('word')).data).toEqual([{ word: 'apple' }])
})

test('a private file opens through a signed address, which only the signed-in get', async () => {
  const { client } = await connect(backend)
  const address = () => client.storage.from('app-configs').createSignedUrl('ai_model_config.json', 15)
  const { data } = await address()
  expect(await (await fetch(data?.signedUrl ?? '')).json()).toHaveProperty('models')
  expect((await fetch(data?.signedUrl.replace(/token=.*/, 'token=x') ?? '')).status).toBe(400)
  await client.auth.signOut({ scope: 'local' })
  expect((await address()).error?.message).toBe('Object not found')
})
