import type { Sprintf } from '#/i18n/AppLocalizations'

/** Such as "1 hour 5 minutes". A minute that has begun counts. */
export function formatStudyDuration(sprintf: Sprintf, durationMs: number): string {
  const minutes = Math.ceil(durationMs / 60_000)
  const hours = Math.floor(minutes / 60)
  const parts = [hours > 0 && `${hours} ${sprintf('hours', hours)}`]
  if (hours === 0 || minutes % 60 > 0) parts.push(`${minutes % 60} ${sprintf('minutes', minutes % 60)}`)
  return parts.filter(Boolean).join(' ')
}
