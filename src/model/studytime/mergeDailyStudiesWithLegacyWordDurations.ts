import type { DailyStudy } from './DailyStudy'

/**
 * Adds the time that learning words took before study sessions were counted. A day on which sessions counted words already
 * stays as it is.
 *
 * @param wordDurations milliseconds by day.
 */
export function mergeDailyStudiesWithLegacyWordDurations(
  studies: readonly DailyStudy[],
  wordDurations: Readonly<Record<string, number>>,
): readonly DailyStudy[] {
  const days = new Map(studies.map((study) => [study.date, study]))
  for (const [date, wordMs] of Object.entries(wordDurations)) {
    const day = days.get(date)
    if (wordMs <= 0 || Number(day?.durationsByResourceType.word) > 0) continue
    const studyDurationMs = (day?.studyDurationMs ?? 0) + wordMs
    const goalMinutes = day?.goalMinutes ?? null
    days.set(date, {
      date,
      studyDurationMs,
      goalMinutes,
      isCheckinSuccess:
        !day || day.isCheckinSuccess || (goalMinutes !== null && studyDurationMs >= goalMinutes * 60_000),
      durationsByResourceType: { ...day?.durationsByResourceType, word: wordMs },
    })
  }
  return [...days.values()].sort((one, other) => (one.date < other.date ? -1 : 1))
}
