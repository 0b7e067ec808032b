// Arithmetic on plain days, such as "2027-01-31". Each stands for its midnight in UTC, to which `Date.parse` leads: there no
// clock change makes a day shorter. Which day a moment falls on for the learner is told by `dayOf`.

/** The plain day that a midnight in UTC stands for. */
export const plainDayAt = (timeMs: number): string => new Date(timeMs).toISOString().slice(0, 10)

/** Its month, such as "2027-01". */
export const plainMonthAt = (timeMs: number): string => plainDayAt(timeMs).slice(0, 7)

/** The first day of its month, or of one so many months later. */
export function startOfPlainMonth(timeMs: number, monthsLater = 0): number {
  const date = new Date(timeMs)
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + monthsLater, 1)
}
