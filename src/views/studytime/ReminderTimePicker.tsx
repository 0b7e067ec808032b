import { useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { Wheel } from '#/ui/controls'
import { GroupPanel } from '#/ui/panel'
import { BottomSheetActions } from '#/ui/sheet'
import styles from './ReminderTimePicker.module.css'

export interface DayTime {
  readonly hour: number
  readonly minute: number
}

const stepMinutes = 5
const two = (value: number) => String(value).padStart(2, '0')

/** Such as "07:05". */
export const formatDayTime = ({ hour, minute }: DayTime): string => `${two(hour)}:${two(minute)}`

const hours = Array.from({ length: 24 }, (_, hour) => two(hour))
const minutes = Array.from({ length: 60 / stepMinutes }, (_, step) => two(step * stepMinutes))

interface ReminderTimePickerProps {
  initial: DayTime
  /** Without a time the old one stays. */
  onClose: (time?: DayTime) => void
}

/** A time of the day, in steps of five minutes. */
export function ReminderTimePicker({ initial, onClose }: ReminderTimePickerProps) {
  const sprintf = useSprintf()
  const [hour, setHour] = useState(initial.hour)
  const [step, setStep] = useState(Math.floor(initial.minute / stepMinutes))
  return (
    <>
      <GroupPanel padding="0">
        <div className={styles.wheels}>
          <Wheel label={sprintf('Hour')} values={hours} index={hour} onIndexChange={setHour} />
          {':'}
          <Wheel label={sprintf('Minute')} values={minutes} index={step} onIndexChange={setStep} />
        </div>
      </GroupPanel>
      <BottomSheetActions onCancel={() => onClose()} onConfirm={() => onClose({ hour, minute: step * stepMinutes })} />
    </>
  )
}
