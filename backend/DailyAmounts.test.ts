/*
 * Exercises DailyAmounts directly with small amounts, then a Language whose chat server is looked
 * up inside workFor, which carries the asker along. The tests share three askers, two of them on
 * one network, so that what one uses counts against the other. Each test builds its own object to
 * count in.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { type Asker, workFor } from './asking'
import { DailyAmounts } from './DailyAmounts'
import { Language } from './language/Language'

const anna = { network: 'school', account: 'anna', isNamed: true }
const phone = { network: 'school', account: 'phone', isNamed: false }
const ben = { network: 'home', account: 'ben', isNamed: true }

test('each account has its amount for a day, and so has each network, however many accounts it makes', async () => {
  const clock = new FakeClock()
  const amounts = new DailyAmounts({ account: 10, nameless: 5, network: 18 }, clock)
  const left = () => [anna, phone, ben].map((asker) => amounts.isLeft(asker))
  for (const asker of [anna, phone, ben]) amounts.use(asker, 6)
  // School stands at 12 of 18 now. Phone has used 6 of 5, since a use is counted even when it goes
  // beyond the limit.
  expect(left()).toEqual([true, false, true])
  amounts.use({ ...phone, account: 'another phone' }, 6)
  // The other phone brings school to 18, and 18 < 18 fails, so anna is refused with 4 of her own
  // left.
  expect(left()).toEqual([false, false, true])
  await clock.advance(24 * 60 * 60 * 1000)
  expect(left()).toEqual([true, true, true])
})

test('a city behind one address goes on when those without a name have had enough there', () => {
  const amounts = new DailyAmounts({ account: 10, network: 100, namelessNetwork: 18 })
  for (const account of ['one', 'two', 'three']) amounts.use({ ...phone, account }, 6)
  // Phone itself has used nothing: the 18 of the three others fill the nameless limit, while anna
  // is held against 100.
  expect([anna, phone].map((asker) => amounts.isLeft(asker))).toEqual([true, false])
})

test('who has asked a language model for enough today gets what rules can do, like everybody without a model', () => {
  const language = new Language({ chat: { url: 'http://127.0.0.1:1/v1', model: 'paid' } })
  const chatOf = (asker: Asker) => workFor(asker, () => language.servers.chat)
  chatOf(phone)?.onUse?.(5_000_000)
  expect([phone, anna].map(chatOf)).toEqual([undefined, expect.objectContaining({ model: 'paid' })])
})

test('who asks a language model hundreds of things at once leaves it to others in between', async () => {
  const language = new Language({ chat: { url: 'http://127.0.0.1:1/v1', model: 'local' } })
  const entered: string[] = []
  const enter = (asker: Asker) =>
    workFor(asker, async () => {
      const leave = await language.servers.chat?.enter?.()
      entered.push(asker.account)
      return leave
    })
  const asked = [phone, phone, phone, phone, anna].map(enter)
  await asked[4]
  // The fourth phone request still waits, but anna, who asked after it, doesn't. Calling the first
  // one's leave lets it in.
  expect(entered).toEqual(['phone', 'phone', 'phone', 'anna'])
  ;(await asked[0])?.()
  await asked[3]
  expect(entered).toHaveLength(5)
})
