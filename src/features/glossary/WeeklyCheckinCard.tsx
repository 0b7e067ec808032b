import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryWordLearningProvider } from '#/model/learning/GlossaryWordLearningProvider'
import { Navigator } from '#/ui/navigator'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './WeeklyCheckinCard.module.css'

const weekdays = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'] as const

/** This week, and on which of its days the learner finished the words of the day. */
export function WeeklyCheckinCard() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const checkedDays = useStore(useService(GlossaryWordLearningProvider), (state) => state.weeklyCheckedDays)
  const today = new Date(useService(Clock).now())
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.week}`}
      onClick={() => void navigator.navigateTo('/study/learning-data')}
    >
      {weekdays.map((name, weekday) => {
        const date = new Date(today.getFullYear(), today.getMonth(), today.getDate() - today.getDay() + weekday)
        const isChecked = checkedDays.includes(weekday)
        const label = isChecked ? `${date.getDate()}, ${sprintf('Check-in completed')}` : String(date.getDate())
        return (
          <span key={name} aria-current={weekday === today.getDay() ? 'date' : undefined}>
            {sprintf(name)}
            <span role="img" aria-label={label} className={styles.day} data-checked={isChecked || undefined}>
              {date.getDate()}
            </span>
          </span>
        )
      })}
    </button>
  )
}
