import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import type { ChatAgent } from '#/model/chat/ChatAgent'
import { ask, signIn } from '../ask'
import { StandInModel } from '../language/StandInModel'
import { type Backend, startBackend } from '../server'
import { coachId } from './Answerer'
import { TestPhone } from './TestPhone'
import { talks } from './talks'

let backend: Backend
let model: StandInModel
afterEach(async () => {
  await backend.close()
  model.close()
})

async function start(has?: 'chat' | 'hearing') {
  model = new StandInModel()
  const address = await model.start()
  backend = await startBackend({ languageServers: has ? { [has]: address } : {} })
  const token = await signIn(backend)
  return { token, phone: await connect(token) }
}

const connect = (token: string, server = backend) => TestPhone.connect(server, token)

async function list<Item>(path: string, token: string): Promise<Item[]> {
  const { result } = await ask(backend, 'GET', path, { token })
  return (result as { records: Item[] }).records
}
const history = async (token: string) =>
  (await list<{ content: string }>(`/v2/im/dialogue/message/list?other=${coachId}`, token))
    .map(({ content }) => content)
    .reverse()

test('a message that would keep all others waiting is refused', async () => {
  const { phone } = await start()
  phone.say('long', 'Last year I go to Chengdu. '.repeat(1000))
  await expect.poll(() => phone.heard).toMatchObject([{ requestId: 'long', dataBody: { errorCode: 400 } }])
})

test('without a model it says what it cannot do, corrects with the reason, and counts a message once', async () => {
  const { token, phone } = await start()
  const [agent] = await list<ChatAgent>('/v1/im/agent/list', token)
  await ask(backend, 'POST', '/v1/im/user/agent/save', { token, json: agent })
  phone.say('q', 'Last year I go to Chengdu.')
  phone.say('q', 'Last year I go to Chengdu.')
  await expect.poll(() => phone.replies().at(-1)).toMatchObject({ messageStatus: 'done', streamRequestId: 'q' })
  expect(await history(token)).toEqual([
    expect.stringMatching(/^你好！.*\n.*听不到语音.*\n\n.*How are you today/s),
    'Last year I go to Chengdu.',
    expect.stringMatching(/\*\*I went to\*\*：说过去的事.*What is Chengdu like/s),
  ])
})

test('what is said before the last answer has come counts as well', async () => {
  const { phone } = await start()
  phone.say('choice', '3')
  phone.say('q', 'Hello')
  await expect.poll(() => phone.replies().at(-1)).toMatchObject({ messageStatus: 'done', streamRequestId: 'q' })
  expect(phone.replies().at(-1).content).toContain(talks[2]?.steps[0]?.say)
})

test('messages that come at once, as after a tunnel, keep their order', async () => {
  const { token, phone } = await start()
  const messages = Array.from({ length: 9 }, (_, index) => `Message ${index}`)
  for (const message of messages) phone.say(message, message)
  await expect.poll(() => phone.replies().at(-1)).toMatchObject({ messageStatus: 'done', streamRequestId: 'Message 8' })
  expect((await history(token)).filter((text) => messages.includes(text))).toEqual(messages)
})

test('nobody waits for all that somebody else has written', async () => {
  const { phone } = await start()
  const other = await connect(await signIn(backend, 'device-2'))
  for (const id of ['1', '2', '3', '4', '5', '6']) phone.say(id, 'Last year I go to Chengdu. '.repeat(700))
  await expect.poll(() => phone.heard).toContainEqual(expect.objectContaining({ requestId: '6' }))
  other.say('q', 'Hello')
  await expect.poll(() => phone.replies().at(-1)).toMatchObject({ messageStatus: 'done', streamRequestId: '6' })
  expect(other.replies().at(-1)).toMatchObject({ messageStatus: 'done', streamRequestId: 'q' })
  expect(other.replies().at(-1).sendTimeStr < phone.replies().at(-1).sendTimeStr).toBe(true)
})

test('a reply reaches all phones piece by piece, and one that comes back gets the rest', async () => {
  const { token, phone } = await start('chat')
  phone.say('q', 'Hello')
  await expect.poll(() => model.answers).toHaveLength(1)
  model.say('I am ')
  await expect.poll(() => phone.replies()).toMatchObject([{ content: 'I am ', offset: 0, messageStatus: 'streaming' }])
  phone.close()
  model.say('fine.')
  const other = await connect(token)
  other.comeBack()
  const pieces = () => other.replies().map(({ content }) => content) // in any order
  await expect.poll(pieces).toContainEqual(expect.stringMatching(/^I am /))
  model.end()
  await expect.poll(() => other.replies().at(-1)).toMatchObject({ content: 'I am fine.', messageStatus: 'done' })
  expect(await history(token)).toEqual(['Hello', 'I am fine.'])
})

test('the next question cuts a reply short; a model that fails is asked again', async () => {
  const { token, phone } = await start('chat')
  phone.say('one', 'One')
  await expect.poll(() => model.answers).toHaveLength(1)
  model.say('Well, ')
  await expect.poll(() => phone.replies()).toHaveLength(1)
  phone.say('two', 'Two')
  await expect.poll(() => model.answers).toHaveLength(2)
  model.fail()
  const failure = { requestId: 'two', dataBody: { errorCode: 503 } }
  await expect.poll(() => phone.heard.at(-1)).toMatchObject(failure)
  phone.say('two', 'Two')
  await expect.poll(() => model.answers).toHaveLength(3)
  model.say('Yes.')
  model.end()
  await expect.poll(() => phone.replies().at(-1)).toMatchObject({ content: 'Yes.', messageStatus: 'done' })
  expect(await history(token)).toEqual(['One', 'Well,...', 'Two', 'Yes.'])
})

test('two servers answer a learner as one does: each question once, and what one leaves another one finishes', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-'))
  model = new StandInModel()
  const languageServers = { chat: await model.start() }
  backend = await startBackend({ folder, languageServers })
  const other = await startBackend({ folder, languageServers })
  const token = await signIn(backend)
  const [phone, tablet] = [await connect(token), await connect(token, other)]

  const devices = [phone, tablet]

  for (const device of devices) device.say('one', 'One')
  for (const { heard } of devices)
    await expect.poll(() => heard).toContainEqual(expect.objectContaining({ requestId: 'one' }))
  tablet.say('two', 'Two')
  await expect.poll(() => model.answers).toHaveLength(2)
  model.say('Well, ')
  for (const device of devices)
    await expect.poll(() => device.replies()).toMatchObject([{ content: 'Well, ', messageStatus: 'streaming' }])

  phone.say('three', 'Three')
  await expect.poll(() => model.answers).toHaveLength(3)
  model.say('Let me see')
  await expect.poll(() => tablet.replies().at(-1)).toMatchObject({ content: 'Let me see' })
  await backend.close()
  backend = other
  await expect.poll(() => model.answers).toHaveLength(4)
  model.say('Fine.')
  model.end()
  await expect.poll(() => tablet.replies().at(-1)).toMatchObject({ content: 'Fine.', messageStatus: 'done' })
  expect(await history(token)).toEqual(['One', 'Two', 'Well,...', 'Three', 'Fine.'])
  rmSync(folder, { recursive: true })
})

test('a voice message can be heard again; without a speech server the coach asks to type', async () => {
  const { phone } = await start()
  phone.speak('v', new Uint8Array([1, 2, 3]))
  await expect
    .poll(() => phone.replies().at(-1))
    .toMatchObject({ content: '我现在听不到语音，请打字。', messageStatus: 'done' })
  const { content } = phone.heard[0].dataBody
  expect(content).toMatchObject({ duration: 2, size: 3, format: 'm4a' })
  const recording = await fetch(`${backend.url}/assets-host${content.url}`)
  expect(new Uint8Array(await recording.arrayBuffer())).toEqual(new Uint8Array([1, 2, 3]))
})

test('with a speech server the coach answers to what was said, once the whole recording has come', async () => {
  const { token, phone } = await start('hearing')
  phone.speak('v', new Uint8Array(5000))
  phone.speak('v', new Uint8Array(5000))
  await expect.poll(() => model.answers).toHaveLength(1)
  model.hear('Last year I go to Chengdu.')
  await expect.poll(() => phone.replies().at(-1)?.content).toMatch(/I went to/)
  phone.speak('w', new Uint8Array(6000))
  await expect.poll(() => model.answers).toHaveLength(2)
  model.hear('')
  await expect.poll(() => phone.replies().at(-1)?.content).toBe('我没听清，请再说一遍。')
  expect(await history(token)).toHaveLength(4)

  phone.speak('regretted', new Uint8Array(7000))
  await expect.poll(() => model.answers).toHaveLength(3)
  const { id } = phone.heard.findLast(({ requestId }) => requestId === 'regretted').dataBody
  await ask(backend, 'POST', '/v1/im/message/delete', { token, json: { other: coachId, ids: [id] } })
  model.hear('Nobody wants to know.')
  phone.speak('w', new Uint8Array(6000)) // known, and answered in its turn
  await expect.poll(() => phone.heard.at(-1)).toMatchObject({ requestId: 'w' })
  expect(await history(token)).toHaveLength(4)

  const { url } = phone.heard[0].dataBody.content
  await ask(backend, 'POST', '/v1/im/message/delete', { token, json: { other: coachId } })
  expect((await fetch(`${backend.url}/assets-host${url}`)).status).toBe(404)
})

test('an article is explained to its learner, and to nobody who may not read it', async () => {
  const { token, phone } = await start()
  const json = { text: 'Mia has a red kite.', voice: '', vocabularyLevel: 'A1' }
  const { id } = (await ask(backend, 'POST', '/v3/learn/article/create', { token, json })).result as { id: string }
  const find = async () => (await ask(backend, 'GET', `/v4/learn/article/info?id=${id}`, { token })).result
  await expect.poll(find).toMatchObject({ status: 'DONE' })

  const stranger = await connect(await signIn(backend, 'stranger'))
  for (const device of [phone, stranger]) device.askAbout(id, 'Please summarize this article.')
  const answer = ({ heard }: typeof phone) => heard.find(({ dataBody }) => dataBody?.messageStatus === 'done')?.dataBody
  await expect.poll(() => answer(phone)).toMatchObject({ content: expect.stringContaining('Mia has a red kite') })
  await expect.poll(() => answer(stranger)).toBeDefined()
  expect(answer(stranger).content).not.toContain('Mia')
})
