import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyProgress } from '#/model/articles/StudyProgress'
import { StudyProgressProvider } from '#/model/articles/StudyProgressProvider'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator, useRouteEvents } from '#/ui/navigator'
import { ProgressTrack } from '#/ui/panel'
import { useStartChat } from '#/views/chat/useStartChat'
import styles from './StudyProgressView.module.css'
import { useStartLearning } from './useStartLearning'

/** How far the learner is on the way to the goal, and the two ways to go on. */
export function StudyProgressView() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const provider = useService(StudyProgressProvider)
  const progress = useStore(provider, (state) => state.progress)
  const startLearning = useStartLearning()
  const { startChat, isFinding } = useStartChat()
  useRouteEvents({ didPopNext: () => void provider.refreshData() }) // the learner has read or talked meanwhile
  const { currentDays, finishedDays, totalDays } = progress
  const percent = Math.round(StudyProgress.getProgressPercent(progress) * 100)
  return (
    <section className={styles.card}>
      <div className={styles.progress}>
        <button
          type="button"
          className={`${CommonStyle.pressable} ${styles.circle}`}
          aria-label={`${sprintf('Learning Statistics')} ${percent}%`}
          onClick={() => void navigator.navigateTo('/study/statistics')}
        >
          {`${percent}%`}
        </button>
        <div className={styles.goal}>
          <div className={styles.texts}>
            <span>{sprintf('%s Days Goal', `${finishedDays}/${totalDays}`)}</span>
            <b>{sprintf('Day %s', currentDays)}</b>
          </div>
          <ProgressTrack value={percent} total={100} className={styles.track} />
        </div>
      </div>
      <div className={styles.buttons}>
        <Button begins onClick={() => void startLearning()}>
          {sprintf('Start Learning')}
        </Button>
        <Button begins variant="outlined" disabled={isFinding} onClick={() => void startChat()}>
          {sprintf('Start Chat')}
        </Button>
      </div>
    </section>
  )
}
