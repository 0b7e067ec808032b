/*
 * Shows the target time of a swipe, the whole duration and a bar between them, and formats such
 * times. The card stays in the page when no swipe is going on and is then only marked as hidden.
 */
import type { CSSProperties } from 'react'
import { useStore } from '#/base/react'
import type { Scrubbing } from '#/ui/gesture'
import type { ArticleLesson } from './ArticleLesson'
import styles from './SeekTimeCard.module.css'

const two = (value: number) => String(value).padStart(2, '0')

/** "1:05", "1:02:05". */
export function formatPlaybackTime(durationMs: number): string {
  // Parts of a second are dropped, and negative times become 0.
  const seconds = Math.max(0, Math.trunc(durationMs / 1000))
  // 3725000 ms are 3725 seconds: 1 hour, 62 % 60 = 2 minutes and 5 seconds, so "1:02:05".
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60]
  const rest = two(seconds % 60)
  return hours > 0 ? `${hours}:${two(minutes)}:${rest}` : `${minutes}:${rest}`
}

/** Shows the place that a swipe goes to. */
export function SeekTimeCard({ scrubbing, lesson }: { scrubbing: Scrubbing; lesson: ArticleLesson }) {
  const isShown = useStore(scrubbing, ({ by }) => by === 'swipe')
  const positionMs = useStore(scrubbing, (state) => state.positionMs)
  const { durationMs } = lesson
  // Capped at 1, so a swipe past the end can't overfill the bar; 0 while the duration is unknown.
  const share = durationMs ? Math.min(1, positionMs / durationMs) : 0
  return (
    <div className={styles.card} dir="ltr" data-shown={isShown || undefined} aria-hidden={!isShown}>
      <output>{`${formatPlaybackTime(positionMs)} / ${durationMs ? formatPlaybackTime(durationMs) : '--:--'}`}</output>
      <div className={styles.track} style={{ '--share': share } as CSSProperties} />
    </div>
  )
}
