import { useSprintf } from '#/i18n/react'
import type { DailyStudy } from '#/model/studytime/DailyStudy'
import { ActivityHeatMap } from '#/ui/chart'
import { formatStudyDuration } from './formatStudyDuration'
import { StudyDaysView, type StudyDaysViewProps } from './StudyDaysView'

/** How long the learner studied on each day of three months. */
export function DailyStudyDurationHeatmap({ days, ...loading }: StudyDaysViewProps & { days: readonly DailyStudy[] }) {
  const sprintf = useSprintf()
  return (
    <StudyDaysView {...loading}>
      <ActivityHeatMap
        values={Object.fromEntries(days.map(({ date, studyDurationMs }) => [date, studyDurationMs]))}
        describe={(date, durationMs) => `${date}: ${formatStudyDuration(sprintf, durationMs)}`}
      />
    </StudyDaysView>
  )
}
