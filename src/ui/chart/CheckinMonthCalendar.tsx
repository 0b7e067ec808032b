/*
 * Shows one month as a grid of buttons, each marked by whether its date is in the check-in set, in
 * the studied set or in neither. The month in sight is the only state, kept as the UTC midnight of
 * its first day; the navigator moves it between the month of earliestDate, if there is one, and
 * the current month. A tap changes nothing here and just hands the date to onDayTap.
 */
import { useState } from 'react'
import { weekdays } from '#/base/dates/calendar'
import { plainDayAt, plainMonthAt, startOfPlainMonth } from '#/base/dates/plainDays'
import { useSprintf } from '#/i18n/react'
import styles from './CheckinMonthCalendar.module.css'
import { MonthNavigator } from './MonthNavigator'

const dayMs = 24 * 60 * 60 * 1000

interface CheckinMonthCalendarProps {
  /** Such as "2027-01-31". */
  today: string
  /** The days on which the learner achieved what counts here. */
  checkinDates: ReadonlySet<string>
  /** What such a day is called. */
  checkinText: string
  /** The days with any study. */
  studiedDates: ReadonlySet<string>
  /** How far back the learner can turn; without it there is no end. */
  earliestDate?: string
  /**
   * Also called for days without a mark and for those after today.
   */
  onDayTap: (date: string) => void
}

/** A month with its study days. */
export function CheckinMonthCalendar({
  today,
  checkinDates,
  checkinText,
  studiedDates,
  earliestDate,
  onDayTap,
}: CheckinMonthCalendarProps) {
  const sprintf = useSprintf()
  const now = Date.parse(today)
  // Read from today at the first render only: if today changes later, the month in sight stays.
  const [month, setMonth] = useState(() => startOfPlainMonth(now))
  const key = plainMonthAt(month)
  const isThisMonth = key === plainMonthAt(now)
  // From 0 for Sunday; 1 January 2027 is a Friday, 5, so its button starts in column 6 and the
  // others follow by themselves.
  const firstWeekday = new Date(month).getUTCDay()
  // Between UTC midnights every day has 24 hours, so this divides evenly even where the clocks
  // change.
  const dayCount = (startOfPlainMonth(month, 1) - month) / dayMs

  return (
    <div>
      <MonthNavigator
        label={key}
        canGoBack={!earliestDate || month > startOfPlainMonth(Date.parse(earliestDate))}
        canGoOn={!isThisMonth}
        onMove={(step) => setMonth(startOfPlainMonth(month, step))}
      />
      <div className={styles.days}>
        {weekdays.map((name, weekday) => (
          <span key={name} data-today={(isThisMonth && weekday === new Date(now).getUTCDay()) || undefined}>
            {sprintf(name)}
          </span>
        ))}
        {Array.from({ length: dayCount }, (_, index) => {
          const date = plainDayAt(month + index * dayMs)
          // A day in both sets counts as a check-in.
          const mark = checkinDates.has(date) ? 'checkin' : studiedDates.has(date) ? 'studied' : undefined
          const says = mark && `, ${mark === 'checkin' ? checkinText : sprintf('Studied')}`
          return (
            <button
              key={date}
              type="button"
              aria-label={date + (says ?? '')}
              aria-current={date === today ? 'date' : undefined}
              data-mark={mark}
              style={index === 0 ? { gridColumnStart: firstWeekday + 1 } : undefined}
              onClick={() => onDayTap(date)}
            >
              <span>{index + 1}</span>
            </button>
          )
        })}
      </div>
      <div className={styles.legend} aria-hidden="true">
        <i data-mark="checkin" />
        {checkinText}
        <i data-mark="studied" />
        {sprintf('Studied')}
      </div>
    </div>
  )
}
