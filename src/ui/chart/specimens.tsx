/*
 * Sample data for the two calendars, made up from the last 200 days and rendered with fixed
 * English texts.
 */
import { dayOf } from '#/base/dates/calendar'
import { ActivityHeatMap } from './ActivityHeatMap'
import { CheckinMonthCalendar } from './CheckinMonthCalendar'

const dayMs = 24 * 60 * 60 * 1000
/**
 * Counting back from today the values run 0, 7, 1, 8, 2 and repeat after 13 days; with 12 as the
 * highest, each level of the map occurs.
 */
const days = Array.from({ length: 200 }, (_, back) => [dayOf(Date.now() - back * dayMs), (back * 7) % 13])

const datesWith = (isMarked: (value: number) => boolean) =>
  new Set(days.flatMap(([date, value]) => (isMarked(Number(value)) ? [String(date)] : [])))

export const specimens = {
  ActivityHeatMap: () => (
    <ActivityHeatMap values={Object.fromEntries(days)} describe={(date, value) => `${date}: ${value} words`} />
  ),
  CheckinMonthCalendar: () => (
    <CheckinMonthCalendar
      today={dayOf(Date.now())}
      checkinText="Done"
      checkinDates={datesWith((value) => value > 6)}
      studiedDates={datesWith((value) => value > 3)}
      onDayTap={() => {}}
    />
  ),
}
