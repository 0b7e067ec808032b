import type { ReactNode } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyGoal } from '#/model/studytime/StudyGoal'
import { StudyOverview } from '#/model/studytime/StudyOverview'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Navigator, useRouteEvents } from '#/ui/navigator'
import { Amount } from './Amount'
import { Confetti } from './Confetti'
import styles from './UserStudyOverviewView.module.css'

/** The praise for a reached goal, the same in all languages. */
const praise = (times: number) => (times >= 3 ? 'Phenomenal!' : times >= 2 ? 'Extraordinary!' : 'Triumphed!')

/** Today's study beside all of it: two cards, which lead to the pages with the details. */
export function UserStudyOverviewView() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const overview = useService(StudyOverview)
  const { stats, today } = useStore(overview, (state) => state)
  const goal = useStore(useService(StudyGoal), (state) => state.minutes)
  useRouteEvents({ didPopNext: () => void overview.refreshData() })

  const minutes = Math.floor(today.studyDurationMs / 60_000)
  const isReached = minutes >= goal
  const totalMinutes = stats && Math.floor(stats.totalStudyDurationMs / 60_000)
  const hours = Math.floor((totalMinutes ?? 0) / 60)

  return (
    <div className={styles.overview}>
      <button type="button" className={card} onClick={() => void navigator.navigateTo('/study/today')}>
        <Heading icon={<Icon name="datetime" size={16} />}>{sprintf('Today Study Time')}</Heading>
        <span className={styles.today}>
          {/* A new phone knows nothing yet, which isn't none. */}
          <Amount value={stats || minutes > 0 ? minutes : '–'} unit={sprintf('minutes', minutes)} />
        </span>
        <span className={styles.track}>
          <span className={styles.progress} style={{ inlineSize: `${Math.min(1, minutes / goal) * 100}%` }} />
        </span>
        <bdi className={styles.caption}>
          {isReached ? praise(minutes / goal) : sprintf('Study Goal %s minutes', goal)}
        </bdi>
        {isReached && <Confetti isCompact className={styles.confetti} />}
      </button>
      <button type="button" className={card} onClick={() => void navigator.navigateTo('/study/statistics')}>
        <Heading icon={<Icon name="history" size={16} />}>{sprintf('Total Study Time')}</Heading>
        <span className={styles.total}>
          {hours > 0 && (
            <>
              <Amount value={hours} unit={sprintf('hours', hours)} />{' '}
            </>
          )}
          <Amount
            value={totalMinutes === undefined ? '–' : totalMinutes % 60}
            unit={sprintf('minutes', (totalMinutes ?? 0) % 60)}
          />
        </span>
        <Heading icon={<Icon name="finish" size={16} />}>{sprintf('Total Check-ins')}</Heading>
        <span className={styles.total}>
          <Amount value={stats?.totalCheckinDays ?? '–'} unit={sprintf('days', stats?.totalCheckinDays)} />
        </span>
      </button>
    </div>
  )
}

const card = `${CommonStyle.pressable} ${styles.card}`

const Heading = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <span className={styles.heading}>
    {icon}
    {children}
  </span>
)
