import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { studyUtcDateKey, studyUtcMonthKey } from '#/base/dates/studyDays'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyStatistics } from '#/model/studytime/StudyStatistics'
import { FixedWidthUnderlineIndicator, Pager, StatusView, TabBar } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel } from '#/ui/panel'
import CommonStyle from '#/ui/style/common.module.css'
import { Amount } from '#/views/studytime/Amount'
import { DailyStudyDurationHeatmap } from '#/views/studytime/DailyStudyDurationHeatmap'
import { DailyStudyDurationMonthCalendar } from '#/views/studytime/DailyStudyDurationMonthCalendar'
import styles from './StudyStatisticsPage.module.css'

/** All that the learner has studied: how long on each day, and which days reached their goal. */
export function StudyStatisticsPage() {
  const sprintf = useSprintf()
  const services = useServices()
  const [statistics] = useState(() => StudyStatistics.open(services))
  const isOpening = useStore(statistics, ({ status }) => status === 'opening')
  const [index, onIndexChange] = useState(0)
  const tabs = [sprintf('Study Time'), sprintf('Check-in Calendar')]
  useEffect(() => void statistics.load(), [statistics])

  return (
    <BasePage title={sprintf('Learning Statistics')} leading={<BackIconPanel />}>
      <StatusView status={isOpening ? 'loading' : 'ready'} onRetry={() => {}}>
        <div className={styles.page}>
          <TabBar
            tabs={tabs}
            index={index}
            onIndexChange={onIndexChange}
            indicator={<FixedWidthUnderlineIndicator inset={6} />}
          />
          <Pager tabs={tabs} count={tabs.length} index={index} onIndexChange={onIndexChange}>
            {(page) => {
              const Tab = page === 0 ? StudyTimeTab : CheckinCalendarTab
              return <Tab statistics={statistics} />
            }}
          </Pager>
        </div>
      </StatusView>
    </BasePage>
  )
}

function StudyTimeTab({ statistics }: { statistics: StudyStatistics }) {
  const sprintf = useSprintf()
  const { status, days, stats } = useStore(statistics, (state) => state)
  const today = studyUtcDateKey(useService(Clock).now())
  const studiedTodayMs = days.find(({ date }) => date === today)?.studyDurationMs ?? 0

  const describe = (durationMs: number | undefined) => {
    if (durationMs === undefined) return []
    const minutes = Math.floor(durationMs / 60_000)
    const hours = Math.floor(minutes / 60)
    return [
      ...(hours > 0 ? [[hours, sprintf('hours', hours)] as const] : []),
      [minutes % 60, sprintf('minutes', minutes % 60)] as const,
    ]
  }

  return (
    <div className={`${styles.tab} ${CommonStyle.softEdges}`}>
      <GroupPanel padding={16}>
        <DailyStudyDurationHeatmap
          status={status === 'opening' ? 'loading' : status}
          days={days}
          onRetry={() => void statistics.load()}
        />
      </GroupPanel>
      <dl className={styles.figures}>
        <Figure label={sprintf('Today Duration')} values={describe(status === 'ready' ? studiedTodayMs : undefined)} />
        <Figure label={sprintf('Cumulative Duration')} values={describe(stats?.totalStudyDurationMs)} />
      </dl>
    </div>
  )
}

function CheckinCalendarTab({ statistics }: { statistics: StudyStatistics }) {
  const sprintf = useSprintf()
  const { status, days, stats } = useStore(statistics, (state) => state)
  const now = useService(Clock).now()
  const checkinDates = days.filter((day) => day.isCheckinSuccess).map(({ date }) => date)
  const ofThisMonth = checkinDates.filter((date) => date.startsWith(studyUtcMonthKey(now))).length
  const inDays = (count: number | undefined) => (count === undefined ? [] : [[count, sprintf('days', count)] as const])

  return (
    <div className={`${styles.tab} ${CommonStyle.softEdges}`}>
      <GroupPanel padding={16}>
        <DailyStudyDurationMonthCalendar
          status={status === 'opening' ? 'loading' : status}
          days={days}
          today={studyUtcDateKey(now)}
          checkinDates={new Set(checkinDates)}
          checkinText={sprintf('Check-in completed')}
          onRetry={() => void statistics.load()}
        />
      </GroupPanel>
      <dl className={styles.figures}>
        <Figure label={sprintf('Monthly Check-in')} values={inDays(status === 'ready' ? ofThisMonth : undefined)} />
        <Figure label={sprintf('Total Check-in')} values={inDays(stats?.totalCheckinDays)} />
        <Figure label={sprintf('Streak Days')} values={inDays(stats?.currentCheckinStreak)} />
      </dl>
    </div>
  )
}

interface FigureProps {
  label: string
  /** Numbers with their units; none while they aren't known. */
  values: readonly (readonly [number, string])[]
}

const Figure = ({ label, values }: FigureProps) => (
  <div>
    <dt>{label}</dt>
    <dd>
      {values.length === 0 && '–'}
      {values.map(([value, unit]) => (
        <Amount key={unit} value={value} unit={unit} />
      ))}
    </dd>
  </div>
)
