import type { ComponentProps } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { DailyStudy } from '#/model/studytime/DailyStudy'
import { CheckinMonthCalendar } from '#/ui/chart'
import { Button } from '#/ui/controls'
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

/**
 * The months in which the learner has studied; a day tells how long it was. Ticks that the phone knows are there at once, and
 * stay when the server can't tell the rest.
 */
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
    const isKnown = status === 'ready'
    void sheets.showCustomModalBottomSheet(<DayStudy {...{ date, isKnown }} durationMs={day?.studyDurationMs} />, {
      title: sprintf('Study Time'),
    })
  }

  return (
    <StudyDaysView status={calendar.checkinDates.size > 0 ? 'ready' : status} onRetry={onRetry} height={370}>
      <CheckinMonthCalendar
        {...calendar}
        studiedDates={new Set(studied)}
        earliestDate={earliestDate}
        onDayTap={showDay}
      />
      {status === 'failed' && (
        <p className={styles.missing} role="alert">
          {sprintf('Your study time could not be loaded')}
          <Button variant="text" onClick={onRetry}>
            {sprintf('Retry')}
          </Button>
        </p>
      )}
    </StudyDaysView>
  )
}

interface DayStudyProps {
  date: string
  /** Nothing on a day without study, and while it isn't known. */
  durationMs: number | undefined
  isKnown: boolean
}

function DayStudy({ date, durationMs, isKnown }: DayStudyProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.day}>
      <p className={styles.date}>
        <Icon name="datetime" size={18} />
        {date}
      </p>
      <p className={styles.duration}>
        {durationMs !== undefined ? (
          <strong dir="auto">{formatStudyDuration(sprintf, durationMs)}</strong>
        ) : isKnown ? (
          sprintf('No data available')
        ) : (
          '–'
        )}
      </p>
    </div>
  )
}
