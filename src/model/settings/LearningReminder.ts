import type { Services } from '#/base/Services'
import { Reminders } from '#/platform/Reminders'
import { StudySettingsService } from './StudySettingsService'

const id = 'learning_reminder'

/** The same in all languages. */
const notice = { title: '该学习啦！', text: '今天的单词还没学完，快来继续吧 📚' }

export interface ReminderChoice {
  readonly isEnabled: boolean
  readonly hour: number
  readonly minute: number
}

/** Reminds the learner every day to learn words. */
export class LearningReminder {
  static make = ({ get }: Services) => new LearningReminder(get(Reminders), get(StudySettingsService))

  constructor(
    private readonly reminders: Reminders,
    private readonly settings: Pick<StudySettingsService, 'state' | 'change'>,
  ) {}

  /** Takes up the reminder at the start of the app, and after each change. */
  async start(): Promise<void> {
    const { reminderEnabled, reminderHour, reminderMinute } = this.settings.state
    if (!reminderEnabled || !this.reminders.isAllowed) return this.reminders.cancel(id)
    await this.reminders.schedule({ id, hour: reminderHour, minute: reminderMinute, ...notice }, async () => true)
  }

  /** False when the learner doesn't let the app notify: the reminder is off then, its time is kept. */
  async choose({ isEnabled, hour, minute }: ReminderChoice): Promise<boolean> {
    const isAllowed = !isEnabled || (await this.reminders.requestPermission())
    this.settings.change({ reminderEnabled: isEnabled && isAllowed, reminderHour: hour, reminderMinute: minute })
    await this.start()
    return isAllowed
  }
}
