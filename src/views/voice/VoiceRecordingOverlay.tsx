import type { CSSProperties } from 'react'
import { useStoreByFrame } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { VoiceRecordingManager } from '#/model/recording/VoiceRecordingManager'
import { LineIcon } from '#/ui/icon'
import styles from './VoiceRecordingOverlay.module.css'

export const microphonePath = 'M12 3a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0V6a3 3 0 0 1 3-3M6 11a6 6 0 0 0 12 0M12 17v4M9 21h6'
const crossPath = 'M6 6l12 12M18 6L6 18'
/** Of the wave: the middle moves most. */
const bars = Array.from({ length: 21 }, (_, index) => 1 - Math.abs(index - 10) / 14)

interface VoiceRecordingOverlayProps {
  recorder: VoiceRecordingManager
  /** Near the top it leaves the page as bright as it is, so that the learner can read from it. */
  place?: 'center' | 'top'
}

/** The card that shows that the learner is being recorded, and how to end that. */
export function VoiceRecordingOverlay({ recorder, place = 'center' }: VoiceRecordingOverlayProps) {
  const sprintf = useSprintf()
  const { status, level } = useStoreByFrame(recorder, (state) => state)
  const isCanceling = status === 'canceling'
  return (
    <div className={styles.layer} data-place={place} data-status={status} aria-hidden={status === 'idle'}>
      <div className={styles.card}>
        <span className={styles.icon}>
          <LineIcon path={isCanceling ? crossPath : microphonePath} size={28} />
        </span>
        {isCanceling ? (
          <p className={styles.hint}>{`↑ ${sprintf('Slide up to cancel')}`}</p>
        ) : (
          <div className={styles.wave} style={{ '--level': level } as CSSProperties}>
            {bars.map((height, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: they never move
              <i key={index} style={{ '--height': height, '--turn': index } as CSSProperties} />
            ))}
          </div>
        )}
        <p className={styles.end} role="status">
          {sprintf(isCanceling ? 'Release to cancel' : 'Release to stop')}
        </p>
      </div>
    </div>
  )
}
