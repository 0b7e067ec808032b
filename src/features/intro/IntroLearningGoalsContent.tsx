import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { IntroCard, IntroStep } from './IntroStep'

const goals = {
  exam_score_improvement: ['Exam Score Improvement', 'IELTS, TOEFL, CET-4/6, Postgraduate Entrance Exams'],
  career_advancement: ['Career Advancement', 'Meetings, emails, business negotiations'],
  travel_abroad: ['Travel Abroad', 'Ordering food, asking directions, hotel communication'],
  daily_communication: ['Daily Communication', 'Chat and make friends with foreigners'],
  hobby_interests: ['Hobby Interests', 'Watch shows, read books, browse English content'],
} as const satisfies Record<string, readonly [title: TextKey, description: TextKey]>

interface IntroLearningGoalsContentProps {
  selected: string | undefined
  /** Nothing when the chosen one was tapped again. */
  onSelect: (goal: string | undefined) => void
}

export function IntroLearningGoalsContent({ selected, onSelect }: IntroLearningGoalsContentProps) {
  const sprintf = useSprintf()
  return (
    <IntroStep title={sprintf('intro_learning_goal_title')}>
      {Object.entries(goals).map(([goal, [title, description]]) => (
        <IntroCard
          key={goal}
          title={sprintf(title)}
          description={sprintf(description)}
          isSelected={goal === selected}
          onTap={() => onSelect(goal === selected ? undefined : goal)}
        />
      ))}
    </IntroStep>
  )
}
