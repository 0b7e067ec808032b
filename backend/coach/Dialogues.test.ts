import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { Accounts } from '../accounts/Accounts'
import { openTestDatabase } from '../testing'
import { type Dialogue, Dialogues, type StoredMessage } from './Dialogues'

const message = ({ account, other, functionId }: Dialogue, text: string, isOwn = true): StoredMessage => ({
  id: randomUUID(),
  clientId: isOwn ? `${account} ${text}` : '',
  ...(isOwn ? { fromUserId: account, toUserId: other, isOpen: true } : { fromUserId: other, toUserId: account }),
  messageType: 'text',
  content: text,
  sendTimeStr: '2027-01-31T08:00:00.123Z',
  functionId,
  messageStatus: isOwn ? 'send_succeed' : 'done',
  streamRequestId: null,
})

async function open() {
  const db = await openTestDatabase()
  const accounts = new Accounts(db)
  const released: string[] = []
  const dialogues = new Dialogues(db, { release: async (_, file) => void released.push(file) })
  const [anna, ben] = [await accounts.ofDevice('anna'), await accounts.ofDevice('ben')]
  const talk = { account: anna.id, other: 'COACH', functionId: null }
  const read = async (dialogue: Dialogue, most = 9, beforeId?: string) =>
    (await dialogues.lastOf(dialogue, most, beforeId)).map(({ content }) => content)
  return { accounts, dialogues, released, anna, ben, talk, read }
}

test('a conversation is read backwards, each topic by itself, and only by its learner', async () => {
  const { dialogues, ben, talk, read } = await open()
  const said = ['1', '2', '3', '4'].map((text) => message(talk, text))
  for (const one of said) await dialogues.add(talk, one)
  const topic = { ...talk, functionId: 'article&1' }
  await dialogues.add(topic, message(topic, 'What is this?'))
  expect(await dialogues.lastOf(talk, 1)).toEqual(said.slice(-1))
  expect(await read(talk, 2, said[3]?.id)).toEqual(['2', '3'])
  expect(await read(topic)).toEqual(['What is this?'])
  expect(await read({ ...talk, account: ben.id }, 9, said[3]?.id)).toEqual([])
  expect(await read(talk, 9, 'nothing')).toEqual([])
})

test('an answer closes its question; what is deleted goes with its recording, and never comes back', async () => {
  const { dialogues, released, ben, talk, read } = await open()
  const content = { url: '/uploads/hello.m4a', duration: 2 }
  const [question, spoken] = [message(talk, 'Hi'), { ...message(talk, ''), messageType: 'voice', content }]
  for (const one of [question, spoken]) await dialogues.add(talk, one)
  await dialogues.answer(talk, question, message(talk, 'Hello', false))
  expect(await dialogues.openQuestions(talk.account, 'COACH')).toEqual([spoken])

  expect(await dialogues.delete({ ...talk, account: ben.id }, [spoken.id])).toEqual([])
  expect(await dialogues.delete(talk, [spoken.id, 'unknown'])).toEqual([spoken.id])
  expect(released).toEqual(['hello.m4a'])
  await dialogues.note(spoken, 'Too late')
  expect(await read(talk)).toEqual(['Hi', 'Hello'])
})

test('what was said last follows an account into another one, with what was chosen for the coach', async () => {
  const { accounts, dialogues, anna, ben, talk, read } = await open()
  await dialogues.add(talk, message(talk, 'Wait for me'))
  await dialogues.changePartner(anna.id, 'COACH', { name: 'Joe' })
  await dialogues.changePartner(anna.id, 'COACH', { isSticky: true })
  await accounts.moveInto(anna, ben)
  expect(await read({ ...talk, account: ben.id })).toEqual(['Wait for me'])
  expect(await dialogues.openQuestions(ben.id, 'COACH')).toMatchObject([{ fromUserId: ben.id }])
  expect(await dialogues.partner(ben.id, 'COACH')).toEqual({ name: 'Joe', isSticky: true })
})
