/** The study day of a moment, such as "2027-01-31". Study days are those of UTC, so that travelling changes none. */
export const studyUtcDateKey = (timeMs: number): string => new Date(timeMs).toISOString().slice(0, 10)
