import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { ChatInputSettings } from '#/model/chat/ChatInputSettings'
import { FakePreferences } from '#/platform/Preferences'
import { renderStack } from '#/ui/testing/renderStack'
import { ChatInputWidget } from './ChatInputWidget'

test('a double tap sends once, and does not turn on the microphone that takes the place of the button', async () => {
  const { services, navigator, clock } = await renderStack(null)
  services
    .add(Clock, () => clock)
    .add(ChatInputSettings, () => new ChatInputSettings(new FakePreferences(), { track() {} }))
  const sent: string[] = []
  const conversation = { send: (text: string) => sent.push(text), async sendRecording() {} }
  navigator.open({ content: <ChatInputWidget conversation={conversation} /> })
  await page.getByRole('textbox').fill('Hello')
  await page.getByRole('button', { name: 'Send' }).dblClick()
  await expect.element(page.getByRole('textbox')).toHaveValue('')
  expect(sent).toEqual(['Hello'])
  await clock.advance(300)
  await expect.element(page.getByRole('button', { name: 'Voice input' })).toBeVisible()
})
