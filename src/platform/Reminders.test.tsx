import { afterEach, expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { BrowserReminders } from './Reminders'

afterEach(async () => {
  vi.unstubAllGlobals()
  await caches.delete('reminders')
})

test('what one tab switches off or moves, another one reminds of no more, or later', async () => {
  const notices: string[] = []
  vi.stubGlobal('Notification', function (this: unknown, title: string) {
    notices.push(title)
  })
  const clock = new FakeClock(Date.parse('2026-03-10T19:59:55'))
  const [tab, otherTab] = [new BrowserReminders(clock), new BrowserReminders(clock)]
  const reminder = (title: string, minute = 0) => ({ id: title, hour: 20, minute, title, text: '' })
  for (const title of ['Off', 'Later', 'On']) await tab.schedule(reminder(title), async () => true)
  await otherTab.cancel('Off')
  await otherTab.schedule(reminder('Later', 1), async () => false)

  await clock.advance(10_000)
  await expect.poll(() => notices).toEqual(['On']) // the last one it looks at
  await clock.advance(60_000)
  await expect.poll(() => notices).toEqual(['On', 'Later'])
})
