/*
 * Runs the chat's input bar in a real browser with a clock set by hand, and follows one message
 * from the tap into the field to the return of the microphone button.
 */
import { createRef } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { ChatInputSettings } from '#/model/chat/ChatInputSettings'
import { FakePreferences } from '#/platform/Preferences'
import { renderStack } from '#/ui/testing/renderStack'
import { ChatInputWidget } from './ChatInputWidget'

test('who begins to write sees the newest message; a double tap sends once and turns on no microphone', async () => {
  const { services, navigator, clock } = await renderStack(null)
  services
    .add(Clock, () => clock)
    .add(ChatInputSettings, () => new ChatInputSettings(new FakePreferences(), { track() {} }))
  const sent: string[] = []
  const conversation = { send: (text: string) => sent.push(text), async sendRecording() {} }
  const list = createRef<HTMLDivElement>()
  navigator.open({
    content: (
      <>
        <div ref={list} style={{ blockSize: 100, overflow: 'auto' }}>
          <div style={{ blockSize: 500 }} />
        </div>
        <ChatInputWidget conversation={conversation} list={list} />
      </>
    ),
  })
  await expect.poll(() => list.current).not.toBeNull()
  // Moves the list away from 0 first, or the check after the click would pass without any
  // scrolling.
  list.current?.scrollTo({ top: 90 })
  await page.getByRole('textbox').click()
  await expect.poll(() => list.current?.scrollTop).toBe(0)
  await page.getByRole('textbox').fill('Hello')
  // The first click empties the field; the second must find the same button and send nothing.
  await page.getByRole('button', { name: 'Send' }).dblClick()
  await expect.element(page.getByRole('textbox')).toHaveValue('')
  expect(sent).toEqual(['Hello'])
  // Runs out the 300 ms for which the send button outlives its message.
  await clock.advance(300)
  await expect.element(page.getByRole('button', { name: 'Voice input' })).toBeVisible()
})
