import { type CSSProperties, useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyGoal } from '#/model/studytime/StudyGoal'
import { StudyOverview } from '#/model/studytime/StudyOverview'
import { TodayStudy } from '#/model/studytime/TodayStudy'
import { Button, IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon } from '#/ui/icon'
import { EmptyView, StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import { Amount } from '#/views/studytime/Amount'
import { Confetti } from '#/views/studytime/Confetti'
import { CheckInGoalSheet } from './CheckInGoalSheet'
import { DailyItemListTile } from './DailyItemListTile'
import styles from './TodayDataPage.module.css'

/** What the learner has studied today, against the goal. */
export function TodayDataPage() {
  const sprintf = useSprintf()
  const services = useServices()
  const clock = useService(Clock)
  const sheets = useService(Sheets)
  const navigator = useService(Navigator)
  const goal = useStore(useService(StudyGoal), (state) => state.minutes)
  const { stats, today } = useStore(useService(StudyOverview), (state) => state)
  const [study] = useState(() => TodayStudy.open(services))
  const { status, detail, defaultBookIds } = useStore(study, (state) => state)
  useEffect(() => void study.load(), [study])

  // The page that led here knows it already: a reached goal is praised from the start.
  const isCounted = detail !== null && status !== 'failed'
  const minutes = Math.floor((isCounted ? detail.totalStudyDurationMs : today.studyDurationMs) / 60_000)
  const progress = Math.min(1, minutes / goal)
  const items = (detail?.items ?? [])
    .filter(({ durationMs }) => durationMs > 0)
    .sort((one, other) => other.durationMs - one.durationMs)

  const showGoalSettings = () =>
    void sheets.showCustomModalBottomSheet(<CheckInGoalSheet />, {
      title: sprintf('Set Check-in Goal'),
      showCloseAction: true,
      showSplitDivider: true,
    })

  const share = () =>
    void navigator.navigateTo(
      `/share/today?minutes=${minutes}&days=${stats?.totalCheckinDays ?? 0}&time=${clock.now()}`,
    )

  return (
    <BasePage hasAppBar={false} backgroundColor="var(--today-header)">
      <div className={styles.page} style={{ '--progress': progress } as CSSProperties}>
        <header className={styles.header} data-reached={progress === 1 || undefined}>
          <div className={styles.bar}>
            <BackIconPanel />
            <h1 className={CommonStyle.appBarTitleTextStyle}>{sprintf('Today Data')}</h1>
            <IconButton label={sprintf('Set Check-in Goal')} onClick={showGoalSettings}>
              <AssetIcon name="ic_glossary_set_color" />
            </IconButton>
          </div>
          {progress === 1 ? (
            <GoalAchievedView />
          ) : (
            <p className={styles.minutes}>
              <Amount value={isCounted || stats || minutes > 0 ? minutes : '–'} unit={sprintf('unit.min')} />
              <span className={styles.goal}>
                <Amount value={goal} unit={sprintf('unit.min')} />
              </span>
            </p>
          )}
        </header>
        <section className={`${styles.body} ${CommonStyle.softEdges}`} aria-labelledby="today-study">
          {(status === 'ready' || items.length > 0) && (
            <div className={styles.heading}>
              <h2 id="today-study">{sprintf('Today Study')}</h2>
              <span>{sprintf('Total %s min', minutes)}</span>
            </div>
          )}
          {items.length > 0 && (
            <ul>
              {items.map((item) => (
                <DailyItemListTile
                  key={`${item.resourceType} ${item.resourceId}`}
                  item={item}
                  isDefaultBook={defaultBookIds.has(item.resourceId)}
                />
              ))}
            </ul>
          )}
          <StatusView status={status} onRetry={() => void study.load()}>
            {items.length === 0 && <EmptyView text={sprintf('No lessons played yet')} />}
          </StatusView>
        </section>
        {items.length > 0 && (
          <footer className={styles.footer}>
            <Button begins onClick={share}>
              {sprintf('Share Achievement')}
            </Button>
          </footer>
        )}
      </div>
    </BasePage>
  )
}

function GoalAchievedView() {
  const sprintf = useSprintf()
  return (
    <div className={styles.achieved}>
      <Confetti />
      <svg width="84" height="84" viewBox="0 0 24 24" aria-hidden="true">
        <circle cx="12" cy="12" r="12" fill="var(--achieved)" />
        <path d="M7 12.5l3.5 3.5L17 9" stroke="var(--on-brand)" strokeWidth="2.2" strokeLinecap="round" fill="none" />
      </svg>
      <p>{sprintf('Goal Achieved')}</p>
    </div>
  )
}
