/*
 * Adds the reports that still wait to figures that the server has counted: to days, to totals and
 * to the detail of one day. The functions leave their arguments as they are and give back new
 * values. `StudyStatistics` needs `addToDays` first, since the number of days that newly reach
 * their goal goes into `addToStats`; both must get the same reports. `addToDetail` looks at no
 * dates, so its caller picks the reports of the day.
 */
import { parse } from 'valibot'
import type { DailyDetail } from './DailyDetail'
import { type DailyStudy, dailyStudySchema } from './DailyStudy'
import type { StudyReport } from './StudyReport'
import type { StudyStats } from './StudyStats'

type Durations = StudyStats['durationsByResourceType']

const sumOf = (reports: readonly StudyReport[]) => reports.reduce((sum, { durationMs }) => sum + durationMs, 0)

function addByType(durations: Durations, reports: readonly StudyReport[]): Durations {
  const all = { ...durations }
  for (const { resourceType, durationMs } of reports) all[resourceType] = (all[resourceType] ?? 0) + durationMs
  return all
}

function addToDay(day: DailyStudy, reports: readonly StudyReport[], minutes: number): DailyStudy {
  const studyDurationMs = day.studyDurationMs + sumOf(reports)
  // A day without a goal of its own is measured by the present one. With 10 minutes, 200,000 ms
  // counted and 400,000 ms waiting make 600,000 ms, which is just enough.
  const goalMinutes = day.goalMinutes ?? minutes
  return {
    ...day,
    studyDurationMs,
    goalMinutes,
    isCheckinSuccess: day.isCheckinSuccess || studyDurationMs >= goalMinutes * 60_000,
    durationsByResourceType: addByType(day.durationsByResourceType, reports),
  }
}

/**
 * The server's days with the study that it doesn't know of yet.
 *
 * @param minutes the present goal.
 */
export function addToDays(
  days: readonly DailyStudy[],
  reports: readonly StudyReport[],
  minutes: number,
): readonly DailyStudy[] {
  const dates = new Set(reports.map(({ date }) => date))
  const changed = [...dates].map((date) => {
    // For a day that the server didn't list, the schema fills in all fields but the date.
    const day = days.find((one) => one.date === date) ?? parse(dailyStudySchema, { date })
    return addToDay(
      day,
      reports.filter((report) => report.date === date),
      minutes,
    )
  })
  if (changed.length === 0) return days
  // The changed days take the place of their old versions. Dates written as year, month and day
  // sort correctly as text.
  return [...days.filter(({ date }) => !dates.has(date)), ...changed].sort((one, other) =>
    one.date < other.date ? -1 : 1,
  )
}

/** The same for the totals. @param reached how many more days have reached their goal by it. */
export const addToStats = (stats: StudyStats, reports: readonly StudyReport[], reached: number): StudyStats => ({
  ...stats,
  totalStudyDurationMs: stats.totalStudyDurationMs + sumOf(reports),
  totalCheckinDays: stats.totalCheckinDays + reached,
  currentCheckinStreak: stats.currentCheckinStreak + reached,
  durationsByResourceType: addByType(stats.durationsByResourceType, reports),
})

/** The server knows names. */
const unnamed = { resourceTitle: '', resourceSubtitle: null, albumId: null, albumName: null }

/** The same for what was studied on one day. */
export function addToDetail(
  { totalStudyDurationMs, items }: DailyDetail,
  reports: readonly StudyReport[],
): DailyDetail {
  const nameOf = ({ resourceType, resourceId }: Pick<StudyReport, 'resourceType' | 'resourceId'>) =>
    `${resourceType} ${resourceId}`
  // The key has the type too, so a word book and an article with the same id stay apart. A map
  // keeps its order: known items stay in place, and new ones follow at the end.
  const all = new Map(items.map((item) => [nameOf(item), item]))
  for (const report of reports) {
    const { resourceType, resourceId, durationMs } = report
    const known = all.get(nameOf(report)) ?? { resourceType, resourceId, durationMs: 0, ...unnamed }
    all.set(nameOf(report), { ...known, durationMs: known.durationMs + durationMs })
  }
  return { totalStudyDurationMs: totalStudyDurationMs + sumOf(reports), items: [...all.values()] }
}
