import type { Clock } from '#/base/Clock'

/** A notice that comes every day at the same time of the learner's clock. */
export interface Reminder {
  readonly id: string
  readonly hour: number
  readonly minute: number
  readonly title: string
  readonly text: string
  /** What a tap on the notice opens, besides the app. */
  readonly link?: string
}

/**
 * Daily notices of the system. No browser rings at a set time while the app is closed: an installed app is woken now and
 * then, and may remind late (`public/reminders.js`); nothing wakes a closed tab.
 */
export abstract class Reminders {
  abstract readonly isAllowed: boolean
  /** Asks the learner, unless they have answered before. */
  abstract requestPermission(): Promise<boolean>
  /**
   * Takes the place of the reminder with the same id. Each start of the app has to schedule its reminders anew.
   *
   * @param isNeeded asked when the time has come.
   */
  abstract schedule(reminder: Reminder, isNeeded: () => Promise<boolean>): Promise<void>
  abstract cancel(id: string): Promise<void>
  /** Nothing is left to remind of before that time, in milliseconds since 1970, even if the app is closed by then. */
  abstract skipUntil(id: string, timeMs: number): Promise<void>
}

/** When the learner's clock shows that time next, in milliseconds since 1970. */
export function nextDailyTime(fromMs: number, { hour, minute }: Pick<Reminder, 'hour' | 'minute'>): number {
  const next = new Date(fromMs)
  next.setHours(hour, minute, 0, 0)
  if (next.getTime() < fromMs) next.setDate(next.getDate() + 1)
  return next.getTime()
}

const hourMs = 60 * 60 * 1000

/** Whether it isn't too late to remind: a device that has slept wakes at any hour, and the next day has a reminder of its own. */
const isTimely = (dueMs: number, nowMs: number) =>
  nowMs - dueMs < 3 * hourMs && new Date(dueMs).getDate() === new Date(nowMs).getDate()

/** A reminder as it lies in the cache, by which all tabs and the service worker go. */
interface Plan extends Reminder {
  readonly due: number
}

type SyncingRegistration = ServiceWorkerRegistration & {
  readonly periodicSync?: { register(tag: string, options: { minInterval: number }): Promise<void> }
}

export class BrowserReminders extends Reminders {
  /** By the reminder's id. Whether one is still planned, and when, another tab may have changed. */
  readonly #questions = new Map<string, () => Promise<boolean>>()

  constructor(private readonly clock: Pick<Clock, 'now' | 'every'>) {
    super()
  }

  get isAllowed() {
    return 'Notification' in globalThis && Notification.permission === 'granted'
  }

  async requestPermission() {
    return 'Notification' in globalThis && (await Notification.requestPermission()) === 'granted'
  }

  async schedule(reminder: Reminder, isNeeded: () => Promise<boolean>) {
    // One long timer would stand still while the device sleeps.
    if (this.#questions.size === 0) this.clock.every(10_000, () => void this.#remind())
    this.#questions.set(reminder.id, isNeeded)
    await keep({ ...reminder, due: nextDailyTime(this.clock.now(), reminder) })
    const registration: SyncingRegistration | undefined = await navigator.serviceWorker?.getRegistration()
    // Refused to a tab, and by some browsers to everybody.
    await registration?.periodicSync?.register('reminders', { minInterval: 12 * hourMs }).catch(() => {})
  }

  async cancel(id: string) {
    await (await openPlans()).delete(`/${id}`)
  }

  async skipUntil(id: string, timeMs: number) {
    const plan = await find(id)
    if (plan) await keep({ ...plan, due: nextDailyTime(Math.max(plan.due, timeMs), plan) })
  }

  async #remind() {
    const now = this.clock.now()
    for (const [id, isNeeded] of this.#questions) {
      const plan = await find(id)
      if (!plan || now < plan.due) continue
      if (!isTimely(plan.due, now)) {
        await keep({ ...plan, due: nextDailyTime(now, plan) })
        continue
      }
      await this.skipUntil(id, new Date(now).setHours(24, 0, 0, 0))
      if (!(await isNeeded())) continue
      const registration = await navigator.serviceWorker?.getRegistration()
      const notice = { tag: id, body: plan.text, data: { link: plan.link } }
      if (registration) await registration.showNotification(plan.title, notice)
      else new Notification(plan.title, notice)
    }
  }
}

const openPlans = () => caches.open('reminders')

const keep = async (plan: Plan) => (await openPlans()).put(`/${plan.id}`, Response.json(plan))

const find = async (id: string): Promise<Plan | undefined> => (await (await openPlans()).match(`/${id}`))?.json()

/** Only notes what it is told. */
export class FakeReminders extends Reminders {
  readonly scheduled = new Map<string, Reminder & { isNeeded: () => Promise<boolean>; skippedUntil: number }>()

  constructor(public isAllowed = true) {
    super()
  }

  async requestPermission() {
    return this.isAllowed
  }

  async schedule(reminder: Reminder, isNeeded: () => Promise<boolean>) {
    this.scheduled.set(reminder.id, { ...reminder, isNeeded, skippedUntil: 0 })
  }

  async cancel(id: string) {
    this.scheduled.delete(id)
  }

  async skipUntil(id: string, timeMs: number) {
    const reminder = this.scheduled.get(id)
    if (reminder) reminder.skippedUntil = timeMs
  }
}
