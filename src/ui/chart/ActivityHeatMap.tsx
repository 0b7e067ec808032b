/*
 * Draws three months of daily values as a grid of weeks, each square coloured by how its day
 * compares with the highest value given. State holds just the last month in sight and the touched
 * day; the span, the columns and the month names are worked out again at each render. Days are
 * counted as UTC midnights in milliseconds and become text such as "2025-03-10" to look up their
 * values. A pointer over a square puts its date into state, which shows the tip until a timer
 * clears it.
 */
import { type CSSProperties, useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { dayOf } from '#/base/dates/calendar'
import { plainDayAt, plainMonthAt, startOfPlainMonth } from '#/base/dates/plainDays'
import { useService } from '#/base/react'
import { getMonthName } from '#/i18n/months'
import { useSprintf } from '#/i18n/react'
import styles from './ActivityHeatMap.module.css'
import { MonthNavigator } from './MonthNavigator'

const dayMs = 24 * 60 * 60 * 1000
const levels = [0, 1, 2, 3, 4]

/** From 0 for nothing to 4 for a day among the best. */
const levelOf = (value: number, most: number) => (value > 0 ? Math.min(4, 1 + Math.floor((value / most) * 4)) : 0)

interface ActivityHeatMapProps {
  /** By day, such as "2027-01-31". */
  values: Readonly<Record<string, number>>
  /** What a day says when it is touched, and to screen readers. */
  describe: (date: string, value: number) => string
}

/** How much was done on each day of three months: a small square a day, a column a week. */
export function ActivityHeatMap({ values, describe }: ActivityHeatMapProps) {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const today = Date.parse(dayOf(clock.now()))
  const thisMonth = startOfPlainMonth(today)
  const [lastMonth, setLastMonth] = useState(thisMonth)
  const [touched, setTouched] = useState<string>()

  // The function that clock.after gives back is the effect's cleanup, so touching another day
  // cancels the old timer and the new tip gets its full two seconds.
  useEffect(() => {
    if (touched) return clock.after(2000, () => setTouched(undefined))
  }, [clock, touched])

  const start = startOfPlainMonth(lastMonth, -2)
  // The next month's first day less one day is this month's last; in the current month today comes
  // sooner, so on 10 March the map ends there and not at 31 March.
  const end = Math.min(startOfPlainMonth(lastMonth, 1) - dayMs, today)
  // Dates written year first sort as text in the order of time, so the first key is the oldest
  // day.
  const [firstDay] = Object.keys(values).sort()
  const earliest = firstDay ? startOfPlainMonth(Date.parse(firstDay)) : startOfPlainMonth(today, -12)
  // Taken from all values, not just those in sight, so a day keeps its colour when the months are
  // turned. At least 1, or levelOf would divide by zero if a maximum of 0 ever met it.
  const most = Math.max(1, ...Object.values(values))

  const firstSunday = start - new Date(start).getUTCDay() * dayMs
  // From 1 January 2025, a Wednesday, the first Sunday is 29 December; 10 March lies 71 days after
  // it, which makes floor(71 / 7) + 1 = 11 columns.
  const weeks = Array.from(
    { length: Math.floor((end - firstSunday) / (7 * dayMs)) + 1 },
    (_, week) => firstSunday + week * 7 * dayMs,
  )
  /** The columns at which another month begins. */
  const named = weeks.flatMap((sunday, column) =>
    column === 0 || plainMonthAt(sunday) !== plainMonthAt(sunday - 7 * dayMs) ? [column] : [],
  )

  return (
    <div className={styles.map} style={{ '--weeks': weeks.length } as CSSProperties}>
      <MonthNavigator
        label={`${plainMonthAt(start)} ~ ${plainMonthAt(end)}`}
        canGoBack={start > earliest}
        canGoOn={lastMonth < thisMonth}
        onMove={(step) => setLastMonth(startOfPlainMonth(lastMonth, step))}
      />
      <div className={styles.body}>
        <div className={styles.weekdays} aria-hidden="true">
          <span>{sprintf('Mon')}</span>
          <span>{sprintf('Wed')}</span>
          <span>{sprintf('Fri')}</span>
        </div>
        <div className={styles.scroller}>
          <div className={styles.days} onPointerOver={({ target }) => setTouched((target as HTMLElement).dataset.date)}>
            {weeks.flatMap((sunday) =>
              [0, 1, 2, 3, 4, 5, 6].map((weekday) => {
                const day = sunday + weekday * dayMs
                const date = plainDayAt(day)
                // A bare square keeps the days after it in their rows; having no data-date, it
                // clears the tip when the pointer reaches it.
                if (day < start || day > end) return <i key={date} />
                const value = values[date] ?? 0
                const isTold = value > 0 && { role: 'img', 'aria-label': describe(date, value) }
                const isTouched = date === touched || undefined
                return (
                  <i
                    key={date}
                    data-date={date}
                    data-level={levelOf(value, most)}
                    data-touched={isTouched}
                    {...isTold}
                  />
                )
              }),
            )}
          </div>
          <div className={styles.months} aria-hidden="true">
            {named.map((column, index) => (
              <div key={column} style={{ gridColumn: `${column + 1} / ${(named[index + 1] ?? weeks.length) + 1}` }}>
                <span>{sprintf(getMonthName(new Date(weeks[column] ?? 0).getUTCMonth()))}</span>
              </div>
            ))}
          </div>
        </div>
      </div>
      <div className={styles.legend} aria-hidden="true">
        {sprintf('Less')}
        {levels.map((level) => (
          <i key={level} data-level={level} />
        ))}
        {sprintf('activity.More')}
      </div>
      {touched && (
        <div className={styles.tip} dir="auto" aria-hidden="true">
          {describe(touched, values[touched] ?? 0)}
        </div>
      )}
    </div>
  )
}
