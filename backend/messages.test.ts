import { afterAll, expect, test } from 'vitest'
import { connect } from './hosted/connect'
import { startBackend } from './server'
import { settings } from './settings'
import { signatureOf } from './signature'

const backend = await startBackend()
afterAll(() => backend.close())

/** The inbox of a learner, who is known by the session at the hosted project. */
const inboxOf = (token: string) => async (method: 'GET' | 'PUT', path: string) => {
  const request = new Request(`${backend.url}/bff/api/v1/notifications${path}`, {
    method,
    headers: { 'user-agent': 'Test/1', timestamp: String(Date.now()), authorization: `Bearer ${token}` },
  })
  request.headers.set('signature', await signatureOf(request.clone(), settings.TAVRINO_SIGNING_SECRET))
  return (await fetch(request)).json()
}

test('a learner reads the own messages and those to everybody, each for himself', async () => {
  const [anna, ben] = [await connect(backend), await connect(backend)]
  const [ofAnna, ofBen] = [inboxOf(anna.session.access_token), inboxOf(ben.session.access_token)]
  await backend.sendMessage({ title: 'For Anna', user_id: anna.userId })
  await backend.sendMessage({ title: 'For everybody' })

  const { result } = await ofAnna('GET', '?pageSize=1')
  expect(result).toMatchObject({ records: [{ title: 'For everybody', is_read: false }], page: { isHaveNext: true } })
  const [{ id }] = result.records
  const rest = await ofAnna('GET', `?pageSize=1&lastListId=${id}`)
  expect(rest.result).toMatchObject({ records: [{ title: 'For Anna' }], page: { isHaveNext: false } })
  expect((await ofBen('GET', `/${rest.result.records[0].id}`)).code).toBe(404)
  expect((await ofBen('PUT', `/${rest.result.records[0].id}/read`)).result).toEqual({ success: false })

  expect((await ofAnna('PUT', `/${id}/read`)).result).toEqual({ success: true })
  expect((await ofAnna('PUT', `/${id}/read`)).result).toEqual({ success: true }) // again, after a lost answer
  const count = async (inbox: typeof ofAnna) => (await inbox('GET', '/unread-count')).result.unread_count
  expect([await count(ofAnna), await count(ofBen)]).toEqual([1, 1])
  await ofAnna('PUT', '/read-all')
  expect([await count(ofAnna), await count(ofBen)]).toEqual([0, 1])
  // Whoever comes later doesn't begin with old news.
  expect(await count(inboxOf((await connect(backend)).session.access_token))).toBe(0)
})

test('a session that has ended, or none at all, opens no inbox', async () => {
  expect((await inboxOf('stale')('GET', '/unread-count')).code).toBe(4001)
  expect((await inboxOf(settings.TAVRINO_DATA_KEY)('GET', '')).code).not.toBe(200)
})
