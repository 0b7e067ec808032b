import type { CSSProperties } from 'react'
import { useStoreByFrame } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { VoiceRecordingManager } from '#/model/recording/VoiceRecordingManager'
import { LineIcon, signs } from '#/ui/icon'
import styles from './VoiceRecordingOverlay.module.css'

/** Of the wave: its middle moves most. */
const bars = Array.from({ length: 21 }, (_, index) => 1 - Math.abs(index - 10) / 14)

interface RecordingCardProps {
  isVisible: boolean
  /** How loud the learner speaks, from 0 to 1. */
  level: number
  /** How the recording ends. */
  text: string
  /** Whether the finger can throw it away. */
  isCancelable?: boolean
  isCanceling?: boolean
  /** At the bottom it covers nothing that the learner reads from, and leaves the page as bright as it is. */
  place?: 'center' | 'bottom'
}

/** Shows that the learner is being recorded. */
export function RecordingCard(card: RecordingCardProps) {
  const { isVisible, level, text, isCancelable, isCanceling, place = 'center' } = card
  const sprintf = useSprintf()
  const hint = <p className={styles.hint}>{`↑ ${sprintf('Slide up to cancel')}`}</p>
  return (
    <div
      className={styles.layer}
      data-place={place}
      data-visible={isVisible || undefined}
      data-cancelable={isCancelable || undefined}
      data-canceling={isCanceling || undefined}
    >
      <div className={styles.card}>
        <span className={styles.icon}>
          <LineIcon path={isCanceling ? signs.cross : signs.microphone} size={28} />
        </span>
        {isCanceling ? (
          hint
        ) : (
          <div className={styles.wave} style={{ '--level': level } as CSSProperties}>
            {bars.map((height, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: they never change places
              <i key={index} style={{ '--height': height, '--turn': index } as CSSProperties} />
            ))}
          </div>
        )}
        <p className={styles.end}>{text}</p>
        {isCancelable && !isCanceling && hint}
      </div>
    </div>
  )
}

interface VoiceRecordingOverlayProps {
  recorder: VoiceRecordingManager
  place?: 'center' | 'bottom'
}

/** The card for a recording that lasts as long as a button is held. */
export function VoiceRecordingOverlay({ recorder, place }: VoiceRecordingOverlayProps) {
  const sprintf = useSprintf()
  const { status, level } = useStoreByFrame(recorder, (state) => state)
  const isCanceling = status === 'canceling'
  return (
    <RecordingCard
      isVisible={status !== 'idle'}
      level={level}
      isCancelable={place !== 'bottom'}
      isCanceling={isCanceling}
      text={sprintf(isCanceling ? 'Release to cancel' : 'Release to stop')}
      place={place}
    />
  )
}
