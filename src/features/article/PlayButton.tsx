import { formatDuration } from '#/base/dates/formatDate'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { AssetIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import CommonStyle from '#/ui/style/common.module.css'
import type { ArticleLesson } from './ArticleLesson'
import styles from './PlayButton.module.css'
import type { Scrubbing } from './Scrubbing'

interface PlayButtonProps {
  lesson: ArticleLesson
  scrubbing: Scrubbing
  onToggle: () => void
}

/** How far an arrow key goes, and a step of a screen reader. */
const stepMs = 5000

/** Plays and pauses; a finger that circles around it goes through the article. Its border shows how far that is heard. */
export function PlayButton({ lesson, scrubbing, onToggle }: PlayButtonProps) {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const isGoingOn = useStore(player, () => lesson.isGoingOn)
  const durationMs = useStore(player, () => lesson.durationMs)
  const isOpen = useStore(player, ({ status }) => lesson.isCurrent && status !== 'idle' && status !== 'failed')
  const playedMs = useStore(player, () => (lesson.isCurrent ? player.state.positionMs : 0))
  const soughtMs = useStore(scrubbing, ({ by, positionMs }) => (by ? positionMs : undefined))
  const positionMs = Math.min(soughtMs ?? playedMs, durationMs ?? Number.POSITIVE_INFINITY)
  const share = durationMs ? positionMs / durationMs : 0

  return (
    <div className={styles.column} dir="ltr">
      {durationMs !== undefined && (
        <input
          type="range"
          className={styles.progress}
          aria-label={sprintf('Playback progress')}
          aria-valuetext={`${Math.round(share * 100)}%, ${formatDuration(positionMs)} / ${formatDuration(durationMs)}`}
          value={positionMs}
          min={positionMs % stepMs} // steps count from there, so each leads a whole one on from this place
          max={durationMs}
          step={stepMs}
          onChange={({ target }) => lesson.seek(target.valueAsNumber)}
        />
      )}
      <button
        type="button"
        data-wheel
        className={`${CommonStyle.pressable} ${styles.play}`}
        data-open={isOpen || undefined}
        aria-label={sprintf(isGoingOn ? 'Pause' : 'Play')}
        onClick={onToggle}
      >
        <svg width="108" height="48" viewBox="0 0 108 48" aria-hidden="true" className={styles.border}>
          <rect x="1.5" y="1.5" width="105" height="45" rx="22.5" />
          {share > 0 && (
            <rect x="1.5" y="1.5" width="105" height="45" rx="22.5" pathLength="1" strokeDasharray={`${share} 1`} />
          )}
        </svg>
        <span key={String(isGoingOn)} className={styles.sign}>
          <AssetIcon name={`ic_glossary_player_${isGoingOn ? 'pause' : 'play'}_color`} tint="currentColor" />
        </span>
      </button>
      <div className={styles.time}>
        <span>{formatDuration(positionMs)}</span>
        {'/'}
        {durationMs === undefined ? <Spinner size={12} /> : <span>{formatDuration(durationMs)}</span>}
      </div>
    </div>
  )
}
