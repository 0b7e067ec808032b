/*
 * Draws the current week as one large button that leads to the learning data. The days come from
 * the clock and the checked ones from a store, and the two are matched by position in the week.
 */
import { Clock } from '#/base/Clock'
import { getCalendarWeek, weekdays } from '#/base/dates/calendar'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WeeklyCheckins } from '#/model/learning/WeeklyCheckins'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'
import styles from './WeeklyCheckinCard.module.css'

/** This week, and on which of its days the learner finished the words of the day. */
export function WeeklyCheckinCard() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const checkedDays = useStore(useService(WeeklyCheckins), (state) => state.weeklyCheckedDays)
  const now = useService(Clock).now()
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.week}`}
      onClick={() => void navigator.navigateTo('/study/learning-data')}
    >
      {getCalendarWeek(now).map((day, weekday) => {
        const date = new Date(day).getDate()
        // The position is compared with getDay below, so the week has to begin on Sunday: Sunday
        // is 0 and Wednesday 3. The store's checked days must count the same way.
        const isChecked = checkedDays.includes(weekday)
        const label = isChecked ? `${date}, ${sprintf('Words finished')}` : String(date)
        // React leaves out an attribute that is undefined but writes a false data attribute as
        // "false", which a style for the mere presence of data-checked would still match.
        return (
          <span key={day} aria-current={weekday === new Date(now).getDay() ? 'date' : undefined}>
            {sprintf(weekdays[weekday] ?? 'Sun')}
            <span role="img" aria-label={label} className={styles.day} data-checked={isChecked || undefined}>
              {date}
            </span>
          </span>
        )
      })}
    </button>
  )
}
