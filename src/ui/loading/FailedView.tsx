import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './EmptyView.module.css'

interface FailedViewProps {
  /** What went wrong, in the learner's language. */
  text?: string
  /** What the learner can do about it. */
  hint?: string
  onRetry: () => void
  /** While it is being tried again. */
  isRetrying?: boolean
  /** What else can be done: text buttons. */
  children?: ReactNode
}

/** What stands in the place of something that couldn't be loaded, opened or started. */
export function FailedView({ text, hint, onRetry, isRetrying, children }: FailedViewProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.view} role="alert">
      <UnpluggedPicture />
      <h2 className={styles.title}>{text ?? sprintf('Failed to load')}</h2>
      <p className={CommonStyle.messageTextStyle}>{hint ?? sprintf('Check your connection and try again.')}</p>
      <Button disabled={isRetrying} onClick={onRetry}>
        {sprintf('Retry')}
      </Button>
      {children}
    </div>
  )
}

/** Drawn here, since a picture might fail to load as well. */
const UnpluggedPicture = () => (
  <svg className={styles.picture} viewBox="0 0 140 100" aria-hidden="true">
    <ellipse cx="70" cy="93" rx="38" ry="4" fill="var(--picture-shade)" />
    <path
      d="M4 70c16 0 14-18 30-18M136 70c-16 0-14-18-30-18"
      stroke="var(--picture-grey)"
      strokeWidth="5"
      fill="none"
    />
    <rect x="30" y="34" width="30" height="36" rx="12" fill="var(--brand)" />
    <path d="M60 44h10M60 60h10" stroke="var(--picture-grey)" strokeWidth="5" strokeLinecap="round" />
    <rect x="82" y="34" width="28" height="36" rx="12" fill="var(--brand-50)" />
    <path d="M40 48v3m10-3v3m-8 8q3-4 6 0M92 48v3m10-3v3m-8 8q3-4 6 0" className={styles.faces} />
    <path d="M71 18v9M56 22l4 7M86 22l-4 7" stroke="var(--brand-50)" strokeWidth="4" strokeLinecap="round" />
  </svg>
)
