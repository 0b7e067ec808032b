import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { dayOf } from '#/base/dates/calendar'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyStatistics } from '#/model/studytime/StudyStatistics'
import CommonStyle from '#/ui/controls/common.module.css'
import { FixedWidthUnderlineIndicator, Pager, TabBar } from '#/ui/list'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Figures, GroupPanel } from '#/ui/panel'
import { Amount } from '#/views/studytime/Amount'
import { DailyStudyDurationHeatmap } from '#/views/studytime/DailyStudyDurationHeatmap'
import { DailyStudyDurationMonthCalendar } from '#/views/studytime/DailyStudyDurationMonthCalendar'
import styles from './StudyStatisticsPage.module.css'

/** Stands for a figure that isn't there yet. */
const dash = '–'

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
        <div className={CommonStyle.column}>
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
  const { status, days, stats, studiedTodayMs } = useStore(statistics, (state) => state)

  const describe = (durationMs: number | null | undefined) => {
    if (durationMs == null) return dash
    const minutes = Math.floor(durationMs / 60_000)
    const hours = Math.floor(minutes / 60)
    return (
      <>
        {hours > 0 && <Amount value={hours} unit={sprintf('hours', hours)} />}
        <Amount value={minutes % 60} unit={sprintf('minutes', minutes % 60)} />
      </>
    )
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
      <Figures
        figures={{
          [sprintf('Today Duration')]: describe(studiedTodayMs),
          [sprintf('Cumulative Duration')]: describe(stats?.totalStudyDurationMs),
        }}
        className={styles.figures}
      />
    </div>
  )
}

function CheckinCalendarTab({ statistics }: { statistics: StudyStatistics }) {
  const sprintf = useSprintf()
  const { status, days, stats } = useStore(statistics, (state) => state)
  const today = dayOf(useService(Clock).now())
  const checkinDates = days.filter((day) => day.isCheckinSuccess).map(({ date }) => date)
  const ofThisMonth = checkinDates.filter((date) => date.startsWith(today.slice(0, 7))).length
  const inDays = (count: number | undefined) =>
    count === undefined ? dash : <Amount value={count} unit={sprintf('days', count)} />

  return (
    <div className={`${styles.tab} ${CommonStyle.softEdges}`}>
      <GroupPanel padding={16}>
        <DailyStudyDurationMonthCalendar
          status={status === 'opening' ? 'loading' : status}
          days={days}
          today={today}
          checkinDates={new Set(checkinDates)}
          checkinText={sprintf('Check-in completed')}
          onRetry={() => void statistics.load()}
        />
      </GroupPanel>
      <Figures
        figures={{
          [sprintf('Monthly Check-in')]: inDays(status === 'ready' ? ofThisMonth : undefined),
          [sprintf('Total Check-in')]: inDays(stats?.totalCheckinDays),
          [sprintf('Streak Days')]: inDays(stats?.currentCheckinStreak),
        }}
        className={styles.figures}
      />
    </div>
  )
}
