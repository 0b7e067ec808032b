import { useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import { StudySettingsGuideService } from '#/model/settings/StudySettingsGuideService'
import { type LearningMode, learningModes, StudySettingsService } from '#/model/settings/StudySettingsService'
import { Button } from '#/ui/controls'
import { StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel, GroupView } from '#/ui/panel'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { BookSummary } from '#/views/wordbooks/BookSummary'
import { getStudyPlan, StudyPlanWheels } from '#/views/wordbooks/StudyPlanWheels'
import { LearningModeIcon } from './LearningModeIcon'
import styles from './StudySettingsGuidePage.module.css'

/** For a number that the wheels don't have. */
const usualPlan = 20

/** Where the learner plans how to learn a book that they have just chosen. */
export function StudySettingsGuidePage() {
  const sprintf = useSprintf()
  return (
    <DatabasesView title={sprintf('Study Settings')}>
      <Guide />
    </DatabasesView>
  )
}

function Guide() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const settings = useService(StudySettingsService)
  const learning = useService(LearningDay)
  const status = useStore(learning, (state) => state.status)
  const book = useStore(learning, (state) => state.currentGlossaryBook)
  const { unseenCount, totalWords } = useStore(learning, (state) => state.bookLearningStats)
  const [mode, setMode] = useState<LearningMode>(settings.state.learningMode)
  const [plan, setPlan] = useState(() => {
    const { studyWordsPerGroup } = settings.state
    return getStudyPlan(studyWordsPerGroup) === studyWordsPerGroup ? studyWordsPerGroup : usualPlan
  })

  const guide = useService(StudySettingsGuideService)
  const bookId = book?.id
  useEffect(() => {
    if (bookId) guide.markGuideCompleted(bookId)
  }, [guide, bookId])

  const finish = () => {
    settings.change({ studyWordsPerGroup: plan, learningMode: mode })
    navigator.pop(true)
  }
  return (
    <BasePage
      title={sprintf('Study Settings')}
      leading={<BackIconPanel />}
      bottomBar={
        <Button className={styles.finish} disabled={status !== 'ready'} onClick={finish}>
          {sprintf('Setup Complete')}
        </Button>
      }
    >
      <StatusView status={status} onRetry={() => void learning.refreshData()}>
        <GroupView>
          <GroupPanel padding="14px">
            {book && (
              <BookSummary book={book} count={sprintf('%s words', `${totalWords - unseenCount}/${totalWords}`)} />
            )}
          </GroupPanel>
        </GroupView>
        <GroupView title={sprintf('Learning Plan')}>
          <GroupPanel padding="16px 8px 8px">
            <StudyPlanWheels title="Daily Words" plan={plan} onChange={setPlan} />
          </GroupPanel>
        </GroupView>
        <GroupView title={sprintf('Learning Mode')}>
          <div className={styles.modes}>
            {(Object.keys(learningModes) as LearningMode[]).map((name) => (
              <button
                key={name}
                type="button"
                className={styles.mode}
                aria-pressed={name === mode}
                onClick={() => setMode(name)}
              >
                <LearningModeIcon mode={name} />
                {sprintf(learningModes[name].title)}
              </button>
            ))}
          </div>
        </GroupView>
      </StatusView>
    </BasePage>
  )
}
