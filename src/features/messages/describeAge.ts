import { formatDate } from '#/base/dates/formatDate'
import { perLanguage } from '#/base/text/perLanguage'

const minuteMs = 60_000
const units = [
  { unit: 'day', ms: 24 * 60 * minuteMs, below: 7 },
  { unit: 'hour', ms: 60 * minuteMs, below: 24 },
  { unit: 'minute', ms: minuteMs, below: 60 },
] as const
const relativeTimes = perLanguage((language) => new Intl.RelativeTimeFormat(language))

interface Reader {
  readonly nowMs: number
  readonly localeCode: string
  /** What is said of less than a minute, and of a phone's clock that is slow. */
  readonly justNow: string
}

/** How long ago a message was written: "3 minutes ago"; its date after a week. */
export function describeAge(date: Date, { nowMs, localeCode, justNow }: Reader): string {
  const age = nowMs - date.getTime()
  const found = units.find(({ ms }) => age >= ms)
  if (!found) return justNow
  const count = Math.floor(age / found.ms)
  if (count >= found.below) return formatDate(date, 'yyyy-MM-dd')
  return relativeTimes(localeCode).format(-count, found.unit)
}
