import { Clock } from '#/base/Clock'
import { formatDate } from '#/base/dates/formatDate'
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import { Wheel } from '#/ui/controls'
import styles from './StudyPlanWheels.module.css'

/** New words a day. */
const studyPlans: readonly number[] = [...Array.from({ length: 20 }, (_, at) => (at + 1) * 5), 200]

/** The plan that comes nearest to a number of words, from above where it can. */
export const getStudyPlan = (wordsPerDay: number): number => studyPlans.find((plan) => plan >= wordsPerDay) ?? 200

/** When the last word of a book is learned. */
export function getCompletionDate(now: number, unseenCount: number, wordsPerDay: number): string {
  const date = new Date(now)
  date.setDate(date.getDate() + Math.ceil(unseenCount / wordsPerDay))
  return formatDate(date, 'yyyy-MM-dd')
}

interface StudyPlanWheelsProps {
  /** What the number of words is called here. */
  title: TextKey
  /** One of the plans. */
  plan: number
  onChange: (plan: number) => void
}

/** How many new words a day, beside the day on which the learning book would be finished. Either turns the other. */
export function StudyPlanWheels({ title, plan, onChange }: StudyPlanWheelsProps) {
  const sprintf = useSprintf()
  const now = useService(Clock).now()
  const { unseenCount } = useStore(useService(LearningDay), (state) => state.bookLearningStats)
  const columns = [
    { label: sprintf(title), values: studyPlans.map(String) },
    {
      label: sprintf('Estimated Completion'),
      values: studyPlans.map((wordsPerDay) => getCompletionDate(now, unseenCount, wordsPerDay)),
    },
  ]
  return (
    <div className={styles.wheels}>
      {columns.map(({ label, values }) => (
        <div key={label}>
          <h3>{label}</h3>
          <Wheel
            label={label}
            values={values}
            index={studyPlans.indexOf(plan)}
            onIndexChange={(index) => onChange(studyPlans[index] ?? plan)}
          />
        </div>
      ))}
    </div>
  )
}
