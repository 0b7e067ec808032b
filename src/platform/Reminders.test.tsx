/*
 * Drives the browser reminders through set times and compares the notices that come out, both from
 * open tabs and from the service worker's script run inside the page. Tabs and worker share
 * nothing but the plans in the 'reminders' cache, so that cache carries every change from one to
 * the other.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { cdp } from 'vitest/browser'
import { FakeClock } from '#/base/Clock'
import { BrowserReminders } from './Reminders'

afterEach(async () => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  // Plans outlive a test in the cache, and the next one would remind of them.
  await caches.delete('reminders')
})

/** The part of the service worker that reminds. The answer wakes it, as the browser does now and then. */
async function loadServiceWorker(showNotification: (title: string) => void) {
  let wake = async (): Promise<void> => {}
  const listen = (type: string, listener: (event: object) => void) => {
    if (type !== 'periodicsync') return
    // Resolving with the promise given to `waitUntil` makes `await wake()` last until the worker's
    // work is done.
    wake = () => new Promise((resolve) => listener({ tag: 'reminders', waitUntil: resolve }))
  }
  // The parameters shadow the globals of the same names, so the script registers its listener and
  // shows its notices here.
  new Function('addEventListener', 'registration', await (await fetch('/reminders.js')).text())(listen, {
    showNotification,
  })
  return wake
}

test('what one tab switches off or moves, another one reminds of no more, or later', async () => {
  const notices: string[] = []
  // A plain function, since an arrow function can't be called with `new`.
  vi.stubGlobal('Notification', function (this: unknown, title: string) {
    notices.push(title)
  })
  const clock = new FakeClock(Date.parse('2026-03-10T19:59:55'))
  const [tab, otherTab] = [new BrowserReminders(clock), new BrowserReminders(clock)]
  const reminder = (title: string, minute = 0) => ({ id: title, hour: 20, minute, title, text: '' })
  for (const title of ['Off', 'Later', 'On']) await tab.schedule(reminder(title), async () => true)
  await otherTab.cancel('Off')
  // This tab answers that nothing is needed, so the notice at 20:01 has to come from the first
  // tab, which reads the moved time from the cache.
  await otherTab.schedule(reminder('Later', 1), async () => false)

  await clock.advance(10_000)
  await expect.poll(() => notices).toEqual(['On']) // the last one it looks at
  await clock.advance(60_000)
  await expect.poll(() => notices).toEqual(['On', 'Later'])
})

test('a reminder that comes hours late, or in the night, is left to the next day', async () => {
  const notices: string[] = []
  const note = (title: string) => void notices.push(`${title} ${new Date().getDate()}`)
  vi.stubGlobal('Notification', function (this: unknown, title: string) {
    note(title)
  })
  // Only the date stands still; real timers keep `expect.poll` going.
  vi.useFakeTimers({ toFake: ['Date'] })
  const goTo = (time: string) => vi.setSystemTime(`2026-03-${time}`)
  const schedule = (reminders: BrowserReminders, id: string) =>
    reminders.schedule({ id, hour: 20, minute: 0, title: id, text: '' }, async () => true)
  const plan = async () => (await (await (await caches.open('reminders')).match('/Open'))?.json())?.due

  let look = () => {}
  const every = (_: number, run: () => void) => {
    look = run
    return () => {}
  }
  goTo('10T19:00')
  const reminders = new BrowserReminders({ now: Date.now, every })
  await schedule(reminders, 'Open')
  goTo('11T03:00') // the device has slept
  look()
  // `look` doesn't wait for its work. Without this poll, the look at 20:01 could still find the
  // plan of the 10th and put it off again.
  await expect.poll(plan).toBe(Date.parse('2026-03-11T20:00'))
  goTo('11T20:01')
  look()
  await expect.poll(() => notices).toEqual(['Open 11'])
  // The worker goes by the same cache and would otherwise remind of this one too.
  await reminders.cancel('Open')

  const wake = await loadServiceWorker(note)
  await schedule(reminders, 'Closed')
  // Planned at 20:01 on the 11th, it is due at 20:00 on the 12th. 03:00 is seven hours late, 22:00
  // two hours after that day's time, 23:00 would repeat it, and 00:30 is four and a half hours
  // late.
  for (const time of ['13T03:00', '13T22:00', '13T23:00', '15T00:30']) {
    goTo(time)
    await wake()
  }
  expect(notices.slice(1)).toEqual(['Closed 13'])
})

test('a closed app reminds at the same hour also when the clocks have changed', async () => {
  const setZone = async (timezoneId: string) => void (await cdp().send('Emulation.setTimezoneOverride', { timezoneId }))
  await setZone('America/New_York') // where they go forward in the night to 14 March
  onTestFinished(() => setZone(''))
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-13T19:00') })
  // The page never looks by itself, so each notice comes from the worker.
  const reminders = new BrowserReminders({ now: Date.now, every: () => () => {} })
  await reminders.schedule({ id: 'Daily', hour: 20, minute: 0, title: 'Daily', text: '' }, async () => true)
  const notices: string[] = []
  const wake = await loadServiceWorker(() => notices.push(new Date().toTimeString().slice(0, 5)))
  // Only 23 hours lie between the two evenings at 20:00. A plan moved by 24 hours would be due at
  // 21:00, and the second wake would stay silent.
  for (const time of ['2027-03-13T20:10', '2027-03-14T20:10']) {
    vi.setSystemTime(new Date(time))
    await wake()
  }
  expect(notices).toEqual(['20:10', '20:10'])
})
