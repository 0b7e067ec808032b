import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ReminderChoice } from '#/model/reminders/LearningReminder'
import { GroupPanel, ItemTile } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'
import { type DayTime, formatDayTime, ReminderTimePicker } from './ReminderTimePicker'

/** Asks in a sheet whether and when to remind the learner. Gives the choice when it is another than before. */
export function useReminderDialog() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return async (before: ReminderChoice): Promise<ReminderChoice | undefined> => {
    let choice = before
    const keep = (next: ReminderChoice) => {
      choice = next
    }
    await sheets.showCustomModalBottomSheet(<ReminderDialog before={before} onChange={keep} />, {
      title: sprintf('Learning Reminder'),
    })
    const isChanged =
      choice.isEnabled !== before.isEnabled || choice.hour !== before.hour || choice.minute !== before.minute
    return isChanged ? choice : undefined
  }
}

interface ReminderDialogProps {
  before: ReminderChoice
  onChange: (choice: ReminderChoice) => void
}

function ReminderDialog({ before, onChange }: ReminderDialogProps) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const [choice, setChoice] = useState(before)
  const change = (part: Partial<ReminderChoice>) => {
    const next = { ...choice, ...part }
    setChoice(next)
    onChange(next)
  }
  const pickTime = async () => {
    const time = await sheets.showCustomModalBottomSheet<DayTime>(
      (sheet) => <ReminderTimePicker initial={choice} onClose={sheet.close} />,
      { title: sprintf('Reminder Time') },
    )
    if (time) change(time)
  }
  return (
    <GroupPanel padding="0" radius={12}>
      <ItemTile
        type="switchItem"
        title={sprintf('Learning Reminder')}
        value={choice.isEnabled}
        onTap={(isEnabled) => change({ isEnabled })}
      />
      <ItemTile
        title={sprintf('Reminder Time')}
        value={formatDayTime(choice)}
        isEnabled={choice.isEnabled}
        onTap={() => void pickTime()}
      />
    </GroupPanel>
  )
}
