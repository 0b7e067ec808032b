import type { ComponentProps } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { DailyStudy } from '#/model/studytime/DailyStudy'
import { CheckinMonthCalendar } from '#/ui/chart'
import { Icon } from '#/ui/icon'
import { Sheets } from '#/ui/sheet'
import { formatStudyDuration } from './formatStudyDuration'
import { StudyDaysView, type StudyDaysViewProps } from './StudyDaysView'
import styles from './StudyDaysView.module.css'

interface DailyStudyDurationMonthCalendarProps
  extends StudyDaysViewProps,
    Pick<ComponentProps<typeof CheckinMonthCalendar>, 'today' | 'checkinDates' | 'checkinText'> {
  days: readonly DailyStudy[]
}

/** The months in which the learner has studied; a day tells how long it was. */
export function DailyStudyDurationMonthCalendar({
  days,
  status,
  onRetry,
  ...calendar
}: DailyStudyDurationMonthCalendarProps) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const studied = days.filter(({ studyDurationMs }) => studyDurationMs > 0).map(({ date }) => date)
  const [earliestDate] = [...calendar.checkinDates, ...days.map(({ date }) => date)].sort()

  const showDay = (date: string) => {
    const day = days.find((one) => one.date === date)
    void sheets.showCustomModalBottomSheet(<DayStudy date={date} durationMs={day?.studyDurationMs} />, {
      title: sprintf('Study Time'),
    })
  }

  return (
    <StudyDaysView status={status} onRetry={onRetry} height={370}>
      <CheckinMonthCalendar
        {...calendar}
        studiedDates={new Set(studied)}
        earliestDate={earliestDate}
        onDayTap={showDay}
      />
    </StudyDaysView>
  )
}

function DayStudy({ date, durationMs }: { date: string; durationMs: number | undefined }) {
  const sprintf = useSprintf()
  return (
    <div className={styles.day}>
      <p className={styles.date}>
        <Icon name="datetime" size={18} />
        {date}
      </p>
      <p className={styles.duration}>
        {durationMs === undefined ? (
          sprintf('No data available')
        ) : (
          <strong dir="auto">{formatStudyDuration(sprintf, durationMs)}</strong>
        )}
      </p>
    </div>
  )
}
