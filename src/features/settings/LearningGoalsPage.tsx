import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { UserProvider } from '#/model/session/UserProvider'
import { ChoiceCards } from './ChoiceCards'

const choices = [
  { value: 'exam_preparation', title: 'Exam Preparation', description: 'Exam Preparation Description' },
  { value: 'fluent_conversation', title: 'Fluent Conversation', description: 'Fluent Conversation Description' },
  { value: 'career_advancement', title: 'Career Advancement', description: 'Career Advancement Description' },
  { value: 'explore_world', title: 'Explore the World', description: 'Explore the World Description' },
] as const

export function LearningGoalsPage() {
  const sprintf = useSprintf()
  const provider = useService(UserProvider)
  const current = useStore(useService(ProfileStore), ({ user }) => user?.learningGoal)
  return (
    <ChoiceCards
      title={sprintf('Learning Goals')}
      choices={choices}
      current={current}
      onChoose={(goal) => provider.updateUserLearningGoal(goal)}
    />
  )
}
