import type { TextKey } from './AppLocalizations'

const months: readonly TextKey[] = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
]

/** Counted from 0, as dates do. */
export const getMonthName = (month: number): TextKey => months[month] ?? 'January'
