const two = (value: number) => String(value).padStart(2, '0')

/**
 * The local time in a pattern such as "yyyy-MM-dd HH:mm:ss". A single letter gives the number as it is, a long form puts
 * a zero before a single digit, "yy" gives the last two digits of the year.
 */
export function formatDate(date: Date, pattern = 'yyyy-MM-dd HH:mm:ss'): string {
  const year = String(date.getFullYear())
  const fields: [form: string, value: number][] = [
    ['MM', date.getMonth() + 1],
    ['dd', date.getDate()],
    ['HH', date.getHours()],
    ['mm', date.getMinutes()],
    ['ss', date.getSeconds()],
    ['SSS', date.getMilliseconds()],
  ]
  return fields.reduce(
    (text, [form, value]) =>
      text.includes(form) ? text.replaceAll(form, two(value)) : text.replaceAll(form.charAt(0), String(value)),
    pattern.includes('yyyy') ? pattern.replaceAll('yyyy', year) : pattern.replaceAll('yy', year.slice(-2)),
  )
}

/** A length or position of sound and film: "01:05", from one hour on "1:05:00". */
export function formatDuration(durationMs?: number | null): string {
  // A player gives NaN while it doesn't know the length, and Infinity for a stream; what remains can fall just below 0.
  const seconds = Number.isFinite(durationMs) ? Math.max(0, Math.floor(Number(durationMs) / 1000)) : 0
  const hours = Math.floor(seconds / 3600)
  const minutesAndSeconds = `${two(Math.floor(seconds / 60) % 60)}:${two(seconds % 60)}`
  return hours > 0 ? `${hours}:${minutesAndSeconds}` : minutesAndSeconds
}
