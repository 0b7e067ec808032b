import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { Store } from '#/base/Store'
import { messageSchema } from '#/model/chat/MessageInfo'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { renderStack } from '#/ui/testing/renderStack'
import { ChatMessageItem } from './ChatMessageItem'

/** Finds no sound anywhere. */
class SilentPlayer extends Store<Pick<WordVoicePlayer['state'], 'status' | 'voiceSource'>> {
  async toggle(voiceSource: VoiceSource) {
    this.update({ status: 'ERROR', voiceSource })
  }
}

const show = async (message: object, onMenu: (_: unknown, top: number) => void = () => {}) => {
  const { services, navigator, clock } = await renderStack(null)
  services.add(Clock, () => clock).add<unknown>(WordVoicePlayer, () => new SilentPlayer({ status: 'STOPPED' }))
  const item = { isOwn: false, isCoach: true, onMenu, onSendAgain() {} }
  navigator.open({ content: <ChatMessageItem message={parse(messageSchema, message)} {...item} /> })
}

test('a reply of which there is only half a link is thinking, and says so once', async () => {
  await show({ content: '[How are you', messageStatus: 'streaming' })
  await expect.element(page.getByRole('status', { name: 'Loading...' })).toBeVisible()
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
})

test('a recording that is lost is said to be', async () => {
  await show({ messageType: 'voice', content: { duration: 3, url: 'https://example.com/lost.m4a' } })
  await page.getByRole('button', { name: "3''" }).click()
  await expect.element(page.getByText('Voice message unavailable')).toBeVisible()
})

test('all of a bubble opens its menu, at the height of the finger', async () => {
  const tops: number[] = []
  await show({ content: 'One\n\nTwo' }, (_, top) => tops.push(top))
  await page.getByRole('listitem').click({ button: 'right', position: { x: 4, y: 40 } })
  await expect.poll(() => tops).toEqual([expect.closeTo(40, -1)]) // the browser of the tests rounds
})
