import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './CoachActions.module.css'

/** Sentences that help a talk along. They are said in English, as the learner would have to. */
const actions = {
  'Help me answer': 'Help me answer, please.',
  'Another topic': 'Let’s talk about something else.',
} as const

/** What a learner can ask the coach for with one tap. */
export function CoachActions({ onSendText }: { onSendText: (text: string) => void }) {
  const sprintf = useSprintf()
  return (
    <QuickActions
      actions={(Object.keys(actions) as (keyof typeof actions)[]).map((name) => ({
        title: sprintf(name),
        onTap: () => onSendText(actions[name]),
      }))}
    />
  )
}

/** Stands above the field in which the learner writes. */
export const QuickActions = ({ actions }: { actions: readonly { title: string; onTap: () => void }[] }) => (
  <div className={`${styles.actions} ${CommonStyle.softSides}`}>
    {actions.map(({ title, onTap }) => (
      <Button key={title} variant="outlined" className={styles.action} onClick={onTap}>
        {title}
      </Button>
    ))}
  </div>
)
