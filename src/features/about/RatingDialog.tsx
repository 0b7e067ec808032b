import { useSprintf } from '#/i18n/react'
import type { AppRatingPromptAction } from '#/model/telemetry/AppRatingPromptService'
import { Button } from '#/ui/controls'
import { Modal } from '#/ui/page'
import styles from './RatingDialog.module.css'

interface RatingDialogProps {
  /** Nothing when the learner put the question away. */
  onAnswer: (action?: AppRatingPromptAction) => void
}

/** Asks whether the learner would rate the app in the store. */
export function RatingDialog({ onAnswer }: RatingDialogProps) {
  const sprintf = useSprintf()
  const title = sprintf('Enjoying %s?', 'Tavrino Pro')
  return (
    <Modal label={title} barrierColor="var(--dialog-barrier)" onTapOutside={() => onAnswer()} className={styles.card}>
      <p className={styles.stars} aria-hidden>
        {'★★★★★'}
      </p>
      <h2 className={styles.title}>{title}</h2>
      <p className={styles.message}>{sprintf('A quick rating brings more learners on board.')}</p>
      <div className={styles.buttons}>
        <Button variant="outlined" onClick={() => onAnswer('not_now')}>
          {sprintf('Not Now')}
        </Button>
        <Button variant="positive" onClick={() => onAnswer('rate_now')}>
          {sprintf('Rate Now')}
        </Button>
      </div>
    </Modal>
  )
}
