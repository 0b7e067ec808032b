import { formatDate } from './formatDate'

function parse(text: string, original: string): Date {
  const date = new Date(text)
  if (Number.isNaN(date.getTime())) throw new RangeError(`not a date and time: "${original}"`)
  return date
}

/** Whether a text is one of the server's times in UTC, such as "2027-01-01T08:30:00Z". */
const isUTC = (text: string) => text.lastIndexOf('Z') > 0

/** Reads a time of the server to the second; what follows the seconds doesn't count. Fails when it is none. */
export const getUTCDateTime = (text: string) => parse(`${/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d/.exec(text)?.[0]}Z`, text)

/** A time of the server in local time. A text that isn't in UTC comes back as it is. */
export function getDateTimeFormUTCDateTime(text: string | null | undefined, pattern?: string): string {
  if (!text) return ''
  return isUTC(text) ? formatDate(getUTCDateTime(text), pattern) : text
}

/** Reads a time of the server, or a local date with or without a time. Fails when it is neither. */
export function parseDateTime(text: string): Date {
  if (isUTC(text)) return getUTCDateTime(text)
  const hasTime = text.length > 'yyyy-MM-dd'.length
  return parse(hasTime ? text : `${text}T00:00`, text) // the browser takes a date alone for midnight in UTC
}
