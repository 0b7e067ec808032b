import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { DailyReminder } from '#/model/reminders/DailyReminder'
import { StudyGoal } from '#/model/studytime/StudyGoal'
import { SliderOption } from '#/ui/dialog'
import { GroupPanel, ItemTile } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { type DayTime, formatDayTime, ReminderTimePicker } from '#/views/studytime/ReminderTimePicker'
import styles from './CheckInGoalSheet.module.css'

const { options } = StudyGoal

/** Where the learner chooses the daily goal, and whether to be reminded of it. */
export function CheckInGoalSheet() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const { showToast } = useService(Toasts)
  const goal = useService(StudyGoal)
  const minutes = useStore(goal, (state) => state.minutes)
  const reminder = useService(DailyReminder)
  const { isEnabled, hour, minute } = useStore(reminder, (state) => state)
  const inMinutes = sprintf('%s minutes', minutes)

  const toggleReminder = async (isOn: boolean) => {
    if (!(await reminder.enable(isOn))) showToast(sprintf('Notification permission denied'))
  }
  const pickTime = async () => {
    const time = await sheets.showCustomModalBottomSheet<DayTime>(
      (sheet) => <ReminderTimePicker initial={{ hour, minute }} onClose={sheet.close} />,
      { title: sprintf('Reminder Time') },
    )
    if (time) reminder.setTime(time.hour, time.minute)
  }

  return (
    <div className={styles.cards}>
      <GroupPanel padding={16}>
        <SliderOption
          isMajor
          title={sprintf('Daily Study Duration')}
          valueText={inMinutes}
          label={inMinutes}
          value={Math.max(0, options.indexOf(minutes))}
          max={options.length - 1}
          divisions={options.length - 1}
          onChange={(position) => goal.choose(options[position] ?? minutes)}
        />
        <div className={styles.scale} aria-hidden="true">
          {[5, 30, 180].map((value) => (
            <span key={value}>{value}</span>
          ))}
        </div>
      </GroupPanel>
      <GroupPanel padding="0">
        <ItemTile
          type="switchItem"
          title={sprintf('Daily Reminder')}
          value={isEnabled}
          onTap={(isOn) => void toggleReminder(isOn)}
        />
        <ItemTile
          title={sprintf('Reminder Time')}
          value={formatDayTime({ hour, minute })}
          isEnabled={isEnabled}
          onTap={() => void pickTime()}
        />
      </GroupPanel>
      <p className={styles.note}>{sprintf('While the app is closed, the reminder may come late or not at all.')}</p>
    </div>
  )
}
