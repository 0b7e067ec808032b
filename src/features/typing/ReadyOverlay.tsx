import { useSprintf } from '#/i18n/react'
import styles from './ReadyOverlay.module.css'

/** Invites to begin. The first tap also lets the browser play sounds and show the keyboard. */
export function ReadyOverlay({ onStart }: { onStart: () => void }) {
  const sprintf = useSprintf()
  return (
    <button type="button" className={styles.overlay} onClick={onStart}>
      <span className={styles.card}>
        <svg width="56" height="56" viewBox="0 0 24 24" fill="none" stroke="currentColor" aria-hidden="true">
          <rect x="2.5" y="6" width="19" height="12.5" rx="2.5" strokeWidth="1.4" />
          <path
            d="M6 9.5h.01M9 9.5h.01M12 9.5h.01M15 9.5h.01M18 9.5h.01M6 12.3h.01M9 12.3h.01M12 12.3h.01M15 12.3h.01M18 12.3h.01M8 15.3h8"
            strokeWidth="1.6"
            strokeLinecap="round"
          />
        </svg>
        <span className={styles.call}>{sprintf('Tap to Start Practice')}</span>
      </span>
      <span className={styles.reason}>
        {sprintf('Master spelling through typing practice\nDeepen word memory with hands-on learning')}
      </span>
    </button>
  )
}
