import type { Clock } from '#/base/Clock'

/** A notice that comes every day at the same time of the learner's clock. */
export interface Reminder {
  readonly id: string
  readonly hour: number
  readonly minute: number
  readonly title: string
  readonly text: string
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

interface Plan {
  readonly reminder: Reminder
  readonly isNeeded: () => Promise<boolean>
  readonly due: number
}

type SyncingRegistration = ServiceWorkerRegistration & {
  readonly periodicSync?: { register(tag: string, options: { minInterval: number }): Promise<void> }
}

const hourMs = 60 * 60 * 1000

export class BrowserReminders extends Reminders {
  readonly #plans = new Map<string, Plan>()
  #isLooking = false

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
    if (!this.#isLooking) this.clock.every(10_000, () => void this.#remind())
    this.#isLooking = true
    await this.#plan({ reminder, isNeeded, due: nextDailyTime(this.clock.now(), reminder) })
    const registration: SyncingRegistration | undefined = await navigator.serviceWorker?.getRegistration()
    // Refused to a tab, and by some browsers to everybody.
    await registration?.periodicSync?.register('reminders', { minInterval: 12 * hourMs }).catch(() => {})
  }

  async cancel(id: string) {
    this.#plans.delete(id)
    await (await caches.open('reminders')).delete(`/${id}`)
  }

  async skipUntil(id: string, timeMs: number) {
    const plan = this.#plans.get(id)
    if (plan) await this.#plan({ ...plan, due: nextDailyTime(Math.max(plan.due, timeMs), plan.reminder) })
  }

  async #plan(plan: Plan) {
    const { reminder, due } = plan
    this.#plans.set(reminder.id, plan)
    await (await caches.open('reminders')).put(`/${reminder.id}`, Response.json({ ...reminder, due }))
  }

  async #remind() {
    for (const { reminder, isNeeded, due } of [...this.#plans.values()]) {
      if (this.clock.now() < due) continue
      await this.skipUntil(reminder.id, new Date(this.clock.now()).setHours(24, 0, 0, 0))
      if (!(await isNeeded())) continue
      const registration = await navigator.serviceWorker?.getRegistration()
      const notice = { tag: reminder.id, body: reminder.text }
      if (registration) await registration.showNotification(reminder.title, notice)
      else new Notification(reminder.title, notice)
    }
  }
}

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
