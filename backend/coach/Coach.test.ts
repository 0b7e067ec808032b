import { once } from 'node:events'
import { afterEach, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import type { ChatAgent } from '#/model/chat/ChatAgent'
import { ask, signIn } from '../ask'
import { StandInModel } from '../language/StandInModel'
import { type Backend, startBackend } from '../server'
import { coachId } from './Coach'

let backend: Backend
let model: StandInModel
afterEach(async () => {
  await backend.close()
  model.close()
})

async function start(hasModel = false) {
  model = new StandInModel()
  const chat = await model.start()
  backend = await startBackend({ languageServers: hasModel ? { chat } : {} })
  const token = await signIn(backend)
  return { token, phone: await connect(token) }
}

async function connect(token: string) {
  const header = `h.${Buffer.from(JSON.stringify({ token })).toString('base64url')}`
  const socket = new WebSocket(`${backend.url.replace('http', 'ws')}/ws`, ['app', header])
  // biome-ignore lint/suspicious/noExplicitAny: the test knows what comes
  const heard: any[] = []
  socket.on('message', (data) => heard.push(JSON.parse(String(data))))
  await once(socket, 'open')
  const send = (type: string, dataBody: object, requestId = 'r') =>
    socket.send(JSON.stringify({ type, requestId, dataBody }))
  return {
    heard,
    say: (clientId: string, content: string) =>
      send('message', { clientId, toUserId: coachId, messageType: 'text', content }, clientId),
    comeBack: () => send('ack', { other: coachId }),
    replies: () => heard.map(({ dataBody }) => dataBody).filter((body) => body?.fromUserId === coachId),
    close: () => socket.close(),
  }
}

async function list<Item>(path: string, token: string): Promise<Item[]> {
  const { result } = await ask(backend, 'GET', path, { token })
  return (result as { records: Item[] }).records
}
const history = async (token: string) =>
  (await list<{ content: string }>(`/v2/im/dialogue/message/list?other=${coachId}`, token))
    .map(({ content }) => content)
    .reverse()

test('without a model it says what it cannot do, corrects with the reason, and counts a message once', async () => {
  const { token, phone } = await start()
  const [agent] = await list<ChatAgent>('/v1/im/agent/list', token)
  await ask(backend, 'POST', '/v1/im/user/agent/save', { token, json: agent })
  phone.say('q', 'Last year I go to Chengdu.')
  phone.say('q', 'Last year I go to Chengdu.')
  await expect.poll(() => phone.replies().at(-1)).toMatchObject({ messageStatus: 'done', streamRequestId: 'q' })
  expect(await history(token)).toEqual([
    expect.stringContaining('没有连接 AI 模型'),
    'Last year I go to Chengdu.',
    expect.stringMatching(/\*\*I went to\*\*：说过去的事.*What is Chengdu like/s),
  ])
})

test('a reply reaches all phones piece by piece, and one that comes back gets the rest', async () => {
  const { token, phone } = await start(true)
  phone.say('q', 'Hello')
  await expect.poll(() => model.answers).toHaveLength(1)
  model.say('I am ')
  await expect.poll(() => phone.replies()).toMatchObject([{ content: 'I am ', offset: 0, messageStatus: 'streaming' }])
  phone.close()
  model.say('fine.')
  const other = await connect(token)
  other.comeBack()
  await expect.poll(() => other.replies()[0]?.content).toMatch(/^I am /)
  model.end()
  await expect.poll(() => other.replies().at(-1)).toMatchObject({ content: 'I am fine.', messageStatus: 'done' })
  expect(await history(token)).toEqual(['Hello', 'I am fine.'])
})

test('the next question cuts a reply short; a model that fails is asked again', async () => {
  const { token, phone } = await start(true)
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
