import { Fragment } from 'react'
import { useSprintf } from '#/i18n/react'
import { type Exam, examGoal, exams, firstRunGoals } from '#/model/profile/learningGoals'
import { Chips } from '#/ui/controls'
import { IntroCard, IntroStep } from './IntroStep'
import styles from './intro.module.css'

interface IntroLearningGoalsContentProps {
  selected: string | undefined
  /** Nothing when the chosen one was tapped again. */
  onSelect: (goal: string | undefined) => void
  /** Asks whoever learns for an exam for which one it is. */
  exam?: { readonly selected: Exam; readonly onSelect: (exam: Exam) => void }
}

export function IntroLearningGoalsContent({ selected, onSelect, exam }: IntroLearningGoalsContentProps) {
  const sprintf = useSprintf()
  return (
    <IntroStep title={sprintf('intro_learning_goal_title')}>
      {Object.entries(firstRunGoals).map(([goal, [title, description]]) => (
        <Fragment key={goal}>
          <IntroCard
            title={sprintf(title)}
            description={sprintf(description)}
            isSelected={goal === selected}
            onTap={() => onSelect(goal === selected ? undefined : goal)}
          />
          {exam && goal === selected && goal === examGoal && (
            <div className={styles.exams}>
              <Chips
                caption={sprintf('Which exam?')}
                values={Object.keys(exams) as Exam[]}
                chosen={exam.selected}
                label={(code) => sprintf(exams[code])}
                onChoose={exam.onSelect}
              />
            </div>
          )}
        </Fragment>
      ))}
    </IntroStep>
  )
}
