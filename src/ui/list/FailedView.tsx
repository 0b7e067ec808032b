import { useSprintf } from '#/i18n/react'
import { Icon } from '#/ui/icon'
import { Button } from '#/ui/style'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './EmptyView.module.css'

interface FailedViewProps {
  /** What went wrong, in the learner's language. */
  text?: string
  onRetry: () => void
}

/** What a list shows that couldn't be loaded. */
export function FailedView({ text, onRetry }: FailedViewProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.view} role="alert">
      <Icon name="hint" size={48} className={styles.warning} />
      <p className={CommonStyle.messageTextStyle}>{text ?? sprintf('Failed to load')}</p>
      <Button variant="outlined" onClick={onRetry}>
        {sprintf('Retry')}
      </Button>
    </div>
  )
}
