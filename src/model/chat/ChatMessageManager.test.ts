import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import { Outboxes } from '#/data/outbox/Outboxes'
import type { Remote } from '#/platform/remote'
import { ChatMessageManager } from './ChatMessageManager'
import { messageSchema } from './MessageInfo'

async function start() {
  const { databases, preferences } = await openTestDatabases()
  const { itemTable } = databases.waitingDB
  const clock = new FakeClock()
  const outboxes = new Outboxes(
    preferences,
    itemTable as unknown as Remote<LocalDatabases>['waitingDB']['itemTable'],
    clock,
  )
  const sent: string[] = []
  const network = { isAway: false, isBusy: Promise.resolve() }
  const socket = {
    start() {},
    async sendRequest(_: object, { attachment }: { attachment?: Blob } = {}) {
      sent.push((await attachment?.text()) ?? 'nothing')
      await network.isBusy
      return network.isAway ? refusal({ code: -2 }) : success({ message_id: 'id' })
    },
  }
  const phone: { recording?: Blob; onOpen?: () => void } = { recording: new Blob(['bytes']) }
  const learner = { state: { id: 'me' } }
  const open = async () => {
    phone.onOpen?.()
    return phone.recording
  }
  const manager = new ChatMessageManager(socket, { open, release: async () => {} }, outboxes, learner)
  const deliveries: unknown[] = []
  manager.onDelivery((delivery) => deliveries.push(delivery))
  return { clock, network, phone, learner, manager, sent, deliveries }
}

const message = parse(messageSchema, {
  clientId: 'c',
  fromUserId: 'me',
  messageType: 'voice',
  content: { duration: 2 },
})

test('a recording that the network has lost is sent again with its bytes', async () => {
  const { network, manager, sent, deliveries } = await start()
  network.isAway = true
  await manager.sendMessage(message)
  expect([deliveries, await manager.getWaiting()]).toEqual([[], [message]])
  network.isAway = false
  await manager.send()
  expect([sent, deliveries]).toEqual([['bytes', 'bytes'], [{ clientId: 'c', id: 'id' }]])
})

test('a recording that takes long is not sent a second time beside it', async () => {
  const { clock, network, manager, sent } = await start()
  let arrive = () => {}
  network.isBusy = new Promise((done) => {
    arrive = done
  })
  const isSent = manager.sendMessage(message)
  await expect.poll(manager.getWaiting.bind(manager)).toHaveLength(1)
  await clock.advance(6000)
  const isSentAgain = manager.send()
  arrive()
  await Promise.all([isSent, isSentAgain])
  expect(sent).toEqual(['bytes'])
})

test('a recording is not sent for whoever signs in while it is read', async () => {
  const { phone, learner, manager, sent } = await start()
  phone.onOpen = () => {
    learner.state.id = 'somebody else'
  }
  await manager.sendMessage(message)
  expect(sent).toEqual([])
  phone.onOpen = undefined
  learner.state.id = 'me'
  expect([await manager.send(), sent]).toEqual([true, ['bytes']])
})

test('a recording that the phone has lost is no message', async () => {
  const { phone, manager, sent, deliveries } = await start()
  delete phone.recording
  await manager.sendMessage(message)
  expect([sent, deliveries]).toEqual([[], [{ clientId: 'c', failure: { code: 404, message: '语音文件不存在' } }]])
  expect(await manager.getWaiting()).toEqual([])
})
