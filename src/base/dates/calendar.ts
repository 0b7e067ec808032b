import { formatDate } from './formatDate'

const dayMs = 24 * 60 * 60 * 1000

/** Counts the days of the device's calendar. Clock changes make some of them an hour shorter or longer. */
const calendarDay = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / dayMs

/** The week begins on Monday. */
const firstDayOfWeek = (date: Date) => calendarDay(date) - ((date.getDay() + 6) % 7)

export const yearIsEqual = (first: Date, second: Date) => first.getFullYear() === second.getFullYear()

/** From 1 for the first of January. */
export const getDayOfYear = (date: Date) => calendarDay(date) - Date.UTC(date.getFullYear(), 0, 0) / dayMs

/** Whether the first date is the day before the second. */
export const isYesterday = (first: Date, second: Date) => calendarDay(second) - calendarDay(first) === 1

/** No time and 0 both mean that there is none. */
export const isToday = (timeMs: number | null | undefined, nowMs: number) =>
  Boolean(timeMs) && calendarDay(new Date(Number(timeMs))) === calendarDay(new Date(nowMs))

export const isCurrentWeek = (timeMs: number, nowMs: number) =>
  timeMs > 0 && firstDayOfWeek(new Date(timeMs)) === firstDayOfWeek(new Date(nowMs))

/** The midnight here with which a day begins, so many days later. */
export function startOfDay(timeMs: number, days = 0): number {
  const date = new Date(timeMs)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime()
}

export const endOfDay = (timeMs: number): number => startOfDay(timeMs, 1)

/** A local day, as "2027-01-01". */
export const dayOf = (timeMs: number): string => formatDate(new Date(timeMs), 'yyyy-MM-dd')

/** The names of the days of a calendar, whose rows begin on Sunday. */
export const weekdays = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'] as const

/** The days of this week as a calendar shows it, from Sunday on: their midnights here. */
export const getCalendarWeek = (nowMs: number): readonly number[] =>
  weekdays.map((_, weekday) => startOfDay(nowMs, weekday - new Date(nowMs).getDay()))
