/*
 * Draws the button that plays or pauses an article lesson, between a seek bar and the time as
 * text. What it shows is derived from two stores, the player and the gesture that scrubs, so the
 * component holds no state of its own. The selectors on the player read the lesson too: their
 * values are taken anew when the player tells of a change. A tap goes out through onToggle, while
 * the seek bar moves the lesson directly.
 */
import { formatDuration } from '#/base/dates/formatDate'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { isAwaited } from '#/platform/MediaAdapter'
import { SeekRange } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import type { Scrubbing } from '#/ui/gesture'
import { AssetIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import type { ArticleLesson } from './ArticleLesson'
import styles from './PlayButton.module.css'

interface PlayButtonProps {
  lesson: ArticleLesson
  scrubbing: Scrubbing
  onToggle: () => void
}

/** Plays and pauses; a finger that circles around it goes through the article. Its border shows how far that is heard. */
export function PlayButton({ lesson, scrubbing, onToggle }: PlayButtonProps) {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const isGoingOn = useStore(player, () => lesson.isGoingOn)
  // The status is the player's, so it counts as loading only while this lesson is the one going
  // on.
  const isLoading = useStore(player, ({ status }) => lesson.isGoingOn && isAwaited(status))
  const durationMs = useStore(player, () => lesson.durationMs)
  const hasFailed = useStore(player, ({ status }) => lesson.isCurrent && status === 'failed')
  // Neither idle nor failed: the button is marked as open during loading and pauses as well.
  const isOpen = useStore(player, ({ status }) => lesson.isCurrent && status !== 'idle' && status !== 'failed')
  const playedMs = useStore(player, () => lesson.toldMs)
  // Without a gesture the stored position is ignored, and the played one takes over below.
  const soughtMs = useStore(scrubbing, ({ by, positionMs }) => (by ? positionMs : undefined))
  // A finger's position goes before the played one, even at 0, which is why this is `??`. The end
  // caps both: 61000 ms of a 60000 ms article shows as 60000. An unknown duration sets no cap.
  const positionMs = Math.min(soughtMs ?? playedMs, durationMs ?? Number.POSITIVE_INFINITY)
  const sign = isLoading ? 'loading' : isGoingOn ? 'pause' : 'play'
  // An unknown or zero duration gives 0, which avoids a division by zero and leaves the second
  // outline out. 15000 of 60000 ms gives 0.25; as that outline has a pathLength of 1, a quarter of
  // it is drawn.
  const share = durationMs ? positionMs / durationMs : 0

  return (
    <div className={styles.column} dir="ltr">
      {durationMs !== undefined && (
        <SeekRange
          label={sprintf('Playback progress')}
          className={styles.progress}
          positionMs={positionMs}
          durationMs={durationMs}
          onSeek={(positionMs) => lesson.seek(positionMs)}
        />
      )}
      <button
        type="button"
        data-wheel
        className={`${CommonStyle.pressable} ${styles.play}`}
        data-open={isOpen || undefined}
        aria-label={sprintf(isGoingOn ? 'Pause' : 'Play')}
        aria-busy={isLoading}
        onClick={onToggle}
      >
        <svg width="108" height="48" viewBox="0 0 108 48" aria-hidden="true" className={styles.border}>
          <rect x="1.5" y="1.5" width="105" height="45" rx="22.5" />
          {share > 0 && (
            <rect x="1.5" y="1.5" width="105" height="45" rx="22.5" pathLength="1" strokeDasharray={`${share} 1`} />
          )}
        </svg>
        <span key={sign} className={styles.sign}>
          {sign === 'loading' ? (
            <Spinner size={24} />
          ) : (
            <AssetIcon name={`ic_glossary_player_${sign}_color`} tint="currentColor" />
          )}
        </span>
      </button>
      <div className={styles.time}>
        <span>{formatDuration(positionMs)}</span>
        {'/'}
        {durationMs === undefined && !hasFailed ? (
          <Spinner size={12} />
        ) : (
          <span>{durationMs === undefined ? '--:--' : formatDuration(durationMs)}</span>
        )}
      </div>
    </div>
  )
}
