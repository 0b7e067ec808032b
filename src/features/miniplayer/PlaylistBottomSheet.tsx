/*
 * Lists the player's queue and lets the learner choose a track, remove one or change the play
 * mode. Queue and mode are read from the player's store, and taps go back to the player, so the
 * sheet itself holds only the index of the track that is being waited for. As long as there is
 * one, the rows and the mode button are disabled. The marker of the current row follows the
 * player's status by itself.
 */
import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { type PlaylistPlayMode, TrackItem } from '#/model/articleplayer/PlayQueue'
import { Article } from '#/model/articles/Article'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { useArticle } from '#/views/articles/useArticle'
import { usePlaybackFailure } from '#/views/articles/usePlaybackFailure'
import { lines } from './lines'
import styles from './PlaylistBottomSheet.module.css'
import { usePlayerLook } from './usePlayerLook'

/**
 * A play mode without a label here is a type error, and so is a label that isn't a known text.
 */
const modeLabels = {
  single: 'Single Repeat',
  sequence: 'Sequential Play',
  listLoop: 'Loop Play',
  shuffle: 'Shuffle Play',
} as const satisfies Record<PlaylistPlayMode, TextKey>

/** What plays, what follows, and in which order. */
export function PlaylistBottomSheet() {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const tellFailure = usePlaybackFailure()
  const { album, tracks, index: current, playMode } = useStore(player, (state) => state.queue)
  // The index of the chosen track until the switch has ended, or undefined. Index 0 is a choice
  // too, so it has to be compared with undefined and not tested for truth.
  const [awaited, setAwaited] = useState<number>()
  const isBusy = awaited !== undefined
  // An album without a name still counts as an album and gets the general title; only a queue
  // without one is called recent.
  const title = album ? album.name || sprintf('Album Playback') : sprintf('Recent Playback')

  // Pauses if the row is the current one and the player is going on. Otherwise it switches, also
  // to the current track when that is at rest or has failed, which makes the same tap start it
  // again.
  const choose = async (index: number) => {
    if (index === current && player.isGoingOn) return player.pause()
    setAwaited(index)
    // The failure is awaited as well, so the rows stay disabled until the learner has been told.
    if (!(await player.switchToTrack(index))) await tellFailure()
    setAwaited(undefined)
  }

  return (
    <div className={styles.sheet}>
      <header className={styles.head}>
        <h2>{`${title} (${tracks.length})`}</h2>
        <button
          type="button"
          className={`${CommonStyle.pressable} ${styles.mode}`}
          disabled={isBusy}
          onClick={() => player.togglePlayMode()}
        >
          <LineIcon path={lines[playMode]} size={20} />
          {sprintf(modeLabels[playMode])}
        </button>
      </header>
      {tracks.length === 0 && <p className={styles.empty}>{sprintf('No playback content')}</p>}
      <ol className={styles.tracks}>
        {tracks.map((track, index) => (
          <TrackRow
            key={TrackItem.getId(track)}
            track={track}
            isCurrent={index === current}
            isAwaited={index === awaited}
            isBusy={isBusy}
            onChoose={() => void choose(index)}
            onRemove={album ? undefined : () => player.removeFromQueue(index)}
          />
        ))}
      </ol>
    </div>
  )
}

interface TrackRowProps {
  track: TrackItem
  isCurrent: boolean
  /** The learner has chosen it, and it isn't heard yet. */
  isAwaited: boolean
  /**
   * True for the whole list while one track is awaited; `isAwaited` says whether it is this one.
   */
  isBusy: boolean
  onChoose: () => void
  /**
   * Undefined for the tracks of an album, which leaves out the button.
   */
  onRemove: (() => void) | undefined
}

/**
 * The track brings only the article's id here, and the title is looked up. An article that isn't
 * there and a title of blanks both end as "Untitled", which the label of the remove button uses
 * too.
 */
function TrackRow({ track, isCurrent, isAwaited, isBusy, onChoose, onRemove }: TrackRowProps) {
  const sprintf = useSprintf()
  const article = useArticle(track.articleId)
  const title = (article && Article.getFullTitle(article).trim()) || sprintf('Untitled')
  return (
    <li className={styles.track}>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.choice}`}
        aria-current={isCurrent || undefined}
        disabled={isBusy}
        onClick={onChoose}
      >
        <span className={styles.marker}>{isCurrent && <CurrentMarker />}</span>
        <span className={styles.title}>
          <bdi>{title}</bdi>
        </span>
        {isAwaited && <Spinner size={16} />}
      </button>
      {onRemove && (
        <IconButton
          label={`${sprintf('Remove')} ${title}`}
          className={styles.remove}
          disabled={isBusy}
          onClick={onRemove}
        >
          <LineIcon path={lines.close} size={16} />
        </IconButton>
      )}
    </li>
  )
}

/**
 * Drawn in the current row only, since the look belongs to the player and not to a track. Loading
 * has no path in `lines` and gets a spinner; the other looks are keys there.
 */
function CurrentMarker() {
  const look = usePlayerLook()
  return (
    <span className={styles.current} data-failed={look === 'failed' || undefined}>
      {look === 'loading' ? <Spinner size={12} /> : <LineIcon path={lines[look]} size={14} strokeWidth={3} />}
    </span>
  )
}
