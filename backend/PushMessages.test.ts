import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { Account } from './accounts/Accounts'
import { PushMessages } from './PushMessages'

const folder = mkdtempSync(join(tmpdir(), 'push-'))
afterAll(() => rmSync(folder, { recursive: true }))

const [anna, ben] = ['anna', 'ben'].map((id) => ({ id, supabaseUserId: `${id}@hosted` }) as Account) as [
  Account,
  Account,
]
const phoneOf = ({ id }: Account) => ({ endpoint: `https://fcm.googleapis.com/${id}`, keys: { p256dh: '', auth: '' } })

test('new messages reach the phones that they are for, once, also over a restart', async () => {
  const messages = [{ id: 7, user_id: null as string | null, title: 'Old news', content: null }]
  const sent: string[] = []
  const open = () =>
    new PushMessages(
      join(folder, 'push.json'),
      { findByUserId: async (id) => [anna, ben].find((account) => account.supabaseUserId === id) },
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
  const push = open()
  for (const account of [anna, ben]) expect(push.subscribe(account, phoneOf(account))).toBeTruthy()
  await push.sendNew()
  messages.push({ id: 8, user_id: 'anna@hosted', title: 'For Anna', content: null })
  messages.push({ id: 9, user_id: null, title: 'For everybody', content: null })
  await push.sendNew()
  await push.sendNew()
  push.close()
  expect(sent).toEqual(['anna: For Anna', 'anna: For everybody', 'ben: For everybody'])

  messages.push({ id: 10, user_id: null, title: 'Later', content: null })
  const next = open()
  await next.sendNew()
  next.close()
  expect(next.publicKey).toBe(push.publicKey)
  expect(sent.slice(3)).toEqual(['anna: Later']) // Ben's phone is no longer there
})

test.each(['http://fcm.googleapis.com/a', 'https://127.0.0.1/a', 'https://googleapis.com.evil.test/', 'no address'])(
  'nothing is ever sent to %s',
  (endpoint) => {
    const push = new PushMessages(
      join(folder, 'none.json'),
      { findByUserId: async () => undefined },
      { ask: async () => [] },
    )
    expect(push.subscribe(anna, { ...phoneOf(anna), endpoint })).toBeUndefined()
  },
)
