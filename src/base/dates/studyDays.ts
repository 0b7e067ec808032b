/** The study day of a moment, such as "2027-01-31". Study days are those of UTC, so that travelling changes none. */
export const studyUtcDateKey = (timeMs: number): string => new Date(timeMs).toISOString().slice(0, 10)

/** Such as "2027-01". */
export const studyUtcMonthKey = (timeMs: number): string => studyUtcDateKey(timeMs).slice(0, 7)

/** When the study day of a moment begins. */
export const startOfStudyDay = (timeMs: number): number => Date.parse(studyUtcDateKey(timeMs))

/** When the month of a moment begins, or one so many months later. */
export function startOfStudyMonth(timeMs: number, monthsLater = 0): number {
  const date = new Date(timeMs)
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + monthsLater, 1)
}
