/** "1:05", and "62:05" for more than an hour. Empty when the length isn't known. */
export function formatArticleDuration(seconds: number | null): string {
  if (!seconds || seconds <= 0) return ''
  const whole = Math.floor(Math.round(seconds * 1000) / 1000)
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}
