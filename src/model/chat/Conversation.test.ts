import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { refusal, success } from '#/base/Outcome'
import { duringNext } from '#/base/timing/testing'
import { openTestDatabases } from '#/data/databases/testing'
import type { ChatMessageTable } from '#/data/databases/user/ChatMessageTable'
import type { SocketAnswer } from '#/data/socket/SocketManager'
import type { VoiceRecording } from '#/model/recording/VoiceRecordingManager'
import { Conversation } from './Conversation'
import type { MessageInfo } from './MessageInfo'
import { messageSchema } from './MessageInfo'

const dialogue = { other: 'coach', functionId: null }

/** A phone with a network that the test turns on and off, and a server that only keeps what it gets. */
async function start() {
  const clock = new FakeClock()
  const { tablesOf } = await openTestDatabases()
  const opens = new Events<void>()
  const received = new Events<{ answer: SocketAnswer; requestId: string | null }>()
  const deliveries = new Events<{ clientId: string; id?: string; failure?: { code: number } }>()
  const server: MessageInfo[] = []
  const waiting: MessageInfo[] = []
  const socket = {
    isOpen: true,
    start() {},
    onOpen: opens.subscribe,
    onReceiveData: (listener: (answer: SocketAnswer, requestId: string | null) => void) =>
      received.subscribe(({ answer, requestId }) => listener(answer, requestId)),
    sendPacket: () => true,
  }
  const deliver = (message: MessageInfo) => {
    server.unshift({ ...message, id: `id of ${message.content}`, messageStatus: 'send_succeed' })
    deliveries.tell({ clientId: message.clientId, id: `id of ${message.content}` })
  }
  const outgoing = {
    onDelivery: deliveries.subscribe,
    getWaiting: async () => waiting,
    withdraw: async () => {},
    async sendMessage(message: MessageInfo) {
      if (socket.isOpen) deliver(message)
      else waiting.push(message)
    },
  }
  const repository = {
    getDialogueMessageList: async () =>
      socket.isOpen ? { records: [...server], page: { isHaveNext: false }, totalCount: null } : undefined,
    async deleteMessages(_: unknown, ids?: readonly string[]) {
      if (socket.isOpen) server.splice(0, Infinity, ...server.filter(({ id }) => ids && !ids.includes(id)))
      return socket.isOpen
    },
  }
  const create = (table: Pick<ChatMessageTable, 'getMessages' | 'replaceAll'> = tablesOf('anna').chatMessageTable) => {
    const recordings = { keep: async ({ seconds }: VoiceRecording) => ({ duration: seconds }), forget: async () => {} }
    return new Conversation(dialogue, 'me', { socket, outgoing, recordings, repository, table, clock })
  }
  const open = async (table?: Parameters<typeof create>[0]) => {
    const conversation = create(table)
    const close = conversation.subscribe(() => {})
    await expect.poll(() => conversation.state.status).not.toBe('loading')
    const shown = () => conversation.state.messages.map(({ content, messageStatus }) => `${content} ${messageStatus}`)
    return { conversation, close, shown }
  }
  const comeBack = () => {
    socket.isOpen = true
    for (const message of waiting.splice(0)) deliver(message)
    opens.tell()
  }
  const say = (message: object) => {
    const answer = success({ fromUserId: 'coach', toUserId: 'me', messageStatus: 'done', ...message })
    received.tell({ answer, requestId: null })
  }
  const fail = (requestId: string) => received.tell({ answer: refusal({ code: 503 }), requestId })
  return { clock, socket, server, waiting, repository, create, open, comeBack, say, fail }
}

test('what is written without a network stands there after a restart, and arrives once', async () => {
  const { socket, server, open, comeBack } = await start()
  const first = await open()
  first.conversation.send(' One ')
  socket.isOpen = false
  first.conversation.send('Two')
  expect(first.shown()).toEqual(['Two send_going', 'One send_succeed'])
  first.close()
  const second = await open()
  await expect.poll(second.shown).toEqual(['Two send_going', 'One send_succeed'])
  comeBack()
  await expect.poll(second.shown).toEqual(['Two send_succeed', 'One send_succeed'])
  expect(server).toHaveLength(2)
})

test('seems to think until it answers, or for half a minute; a failure marks the question', async () => {
  const { clock, open, say, fail } = await start()
  const { conversation, shown } = await open()
  const failures: unknown[] = []
  conversation.onFailure((failure) => failures.push(failure))
  const replies: string[] = []
  conversation.onReply((key) => replies.push(key))
  conversation.send('One')
  expect(conversation.state.isAwaiting).toBe(true)
  await clock.advance(31_000)
  expect(conversation.state.isAwaiting).toBe(false)
  conversation.send('Two')
  const [question] = conversation.state.messages
  say({ message_id: 'r', streamRequestId: question?.clientId, content: 'Well', messageStatus: 'streaming' })
  expect([conversation.state.isAwaiting, shown()[0]]).toEqual([false, 'Well receive_going'])
  say({ message_id: 'r', streamRequestId: question?.clientId, content: ', yes', messageStatus: 'streaming' })
  expect([shown()[0], replies]).toEqual(['Well, yes receive_going', [`reply ${question?.clientId}`]])
  fail(question?.clientId ?? '')
  expect([shown()[0], failures]).toEqual(['Two send_failed', [{ code: 503 }]])
  say({ fromUserId: 'somebody else', toUserId: 'me', message_id: 'x', content: 'Hi' })
  expect(shown()).toHaveLength(2)
})

test('a database that is busy keeps nobody waiting, and what was never sent finds its place', async () => {
  const { clock, server, open } = await start()
  const at = (minute: number, content: string, fields: object) =>
    parse(messageSchema, {
      fromUserId: 'me',
      toUserId: 'coach',
      content,
      sendTimeStr: `2027-01-01T08:0${minute}:00Z`,
      ...fields,
    })
  const [first, last] = [at(1, 'First', { id: '1' }), at(3, 'Last', { id: '3' })]
  server.push(last, first)
  let tell = (_: MessageInfo[]) => {}
  const rows = new Promise<MessageInfo[]>((resolve) => {
    tell = resolve
  })
  const opened = open({ getMessages: () => rows, replaceAll: async () => {} } as never)
  await clock.advance(300)
  const { shown } = await opened
  expect(shown()).toHaveLength(2)
  tell([
    last,
    at(2, 'Lost', { clientId: 'l', messageStatus: 'send_going' }),
    at(0, 'Deleted elsewhere', { id: '0' }),
    first,
  ])
  await expect.poll(shown).toEqual(['Last receive_draft', 'Lost send_failed', 'First receive_draft'])
})

test('deletes only what the server has deleted', async () => {
  const { socket, server, open } = await start()
  server.push(parse(messageSchema, { id: '1', fromUserId: 'coach', content: 'Hi', messageStatus: 'done' }))
  const { conversation, shown } = await open()
  const [message] = conversation.state.messages as [MessageInfo]
  socket.isOpen = false
  expect([await conversation.remove(message), await conversation.clear(), shown()]).toEqual([false, false, ['Hi done']])
  socket.isOpen = true
  expect([await conversation.remove(message), shown()]).toEqual([true, []])
})

test.each([
  ['a message', 'refresh', (talk: Conversation) => talk.remove(talk.state.messages[0] as MessageInfo), ['1 done']],
  ['the history', 'refresh', (talk: Conversation) => talk.clear(), []],
  ['the history', 'loadMore', (talk: Conversation) => talk.clear(), []],
] as const)('%s that is deleted during a %s does not come back', async (_, ask, remove, left) => {
  const { server, repository, open } = await start()
  for (const id of ['2', '1'])
    server.push(parse(messageSchema, { id, fromUserId: 'coach', content: id, messageStatus: 'done' }))
  const { conversation, shown } = await open()
  duringNext(repository, 'getDialogueMessageList', () => remove(conversation))
  await conversation[ask]()
  expect(shown()).toEqual(left)
})

test('a history that is deleted before anybody has opened it is gone from the phone, too', async () => {
  const { socket, create, open } = await start()
  const first = await open()
  first.conversation.send('One')
  await expect.poll(first.shown).toEqual(['One send_succeed'])
  first.close()
  expect(await create().clear()).toBe(true)
  socket.isOpen = false
  expect((await open()).shown()).toEqual([])
})
