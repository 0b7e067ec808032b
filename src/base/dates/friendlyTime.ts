import { perLanguage } from '#/base/text/perLanguage'
import { toLanguageTag } from '#/base/text/toLanguageTag'
import { isCurrentWeek, isToday, isYesterday, yearIsEqual } from './calendar'
import { formatDate } from './formatDate'
import { parseDateTime } from './serverTime'

interface Reader {
  readonly nowMs: number
  /** The language of the interface, as `AppLocalizations` has it. */
  readonly localeCode: string
}

const weekdays = perLanguage((language) => new Intl.DateTimeFormat(language, { weekday: 'long' }))
const relativeDays = perLanguage((language) => new Intl.RelativeTimeFormat(language, { numeric: 'auto' }))

/** "Monday" to "Sunday" in a language of the interface. */
export const getWeekday = (date: Date, localeCode: string) => weekdays(localeCode).format(date)

const getRelativeDay = (days: number, localeCode: string) => relativeDays(localeCode).format(days, 'day')

const capitalize = (text: string, localeCode: string) =>
  text.charAt(0).toLocaleUpperCase(toLanguageTag(localeCode)) + text.slice(1)

/** The date of a list item: "Today" (or its time), "Yesterday", "Monday", "03-05", "2024-03-05". */
export function getEasyTimeByDateStr(
  dateStr: string,
  { nowMs, localeCode, showsTime = false }: Reader & { readonly showsTime?: boolean },
): string {
  if (dateStr === '') return ''
  const date = parseDateTime(dateStr)
  const now = new Date(nowMs)
  if (isToday(date.getTime(), nowMs))
    return showsTime ? formatDate(date, 'HH:mm') : capitalize(getRelativeDay(0, localeCode), localeCode)
  if (isYesterday(date, now)) return capitalize(getRelativeDay(-1, localeCode), localeCode)
  if (isCurrentWeek(date.getTime(), nowMs)) return capitalize(getWeekday(date, localeCode), localeCode)
  return formatDate(date, yearIsEqual(date, now) ? 'MM-dd' : 'yyyy-MM-dd')
}

/** The time of a chat message: "14:30", "yesterday 14:30", "Monday 14:30", "03-05 14:30", "2024-03-05 14:30". */
export function getChatTimeStr(dateStr: string, { nowMs, localeCode }: Reader): string {
  if (dateStr === '') return ''
  const date = parseDateTime(dateStr)
  const now = new Date(nowMs)
  const time = formatDate(date, 'HH:mm')
  if (isToday(date.getTime(), nowMs)) return time
  if (isYesterday(date, now)) return `${getRelativeDay(-1, localeCode)} ${time}`
  if (isCurrentWeek(date.getTime(), nowMs)) return `${getWeekday(date, localeCode)} ${time}`
  return formatDate(date, yearIsEqual(date, now) ? 'MM-dd HH:mm' : 'yyyy-MM-dd HH:mm')
}
