import { useState } from 'react'
import { formatDuration } from '#/base/dates/formatDate'
import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { FilmPlayer } from '#/model/video/FilmPlayer'
import { IconButton, Slider } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import type { VideoBars } from './VideoBars'
import styles from './VideoControls.module.css'

const icons = {
  enlarge: 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5',
  reduce: 'M9 4v5H4M20 9h-5V4M15 20v-5h5M4 15h5v5',
}

interface VideoControlsProps {
  player: FilmPlayer
  bars: VideoBars
  title: string
  isTurned: boolean
  onPlayOrPause: () => void
  onTurn: () => void
  onBack: () => void
}

/** The bars over a film: the way back above, playing and seeking below. */
export function VideoControls({ player, bars, title, isTurned, onPlayOrPause, onTurn, onBack }: VideoControlsProps) {
  const sprintf = useSprintf()
  const visibility = useStore(bars, (state) => state.status)
  const isPlaying = useStore(player, () => player.isGoingOn)
  const positionMs = useStore(player, (state) => state.positionMs)
  const durationMs = useStore(player, (state) => state.durationMs)
  /** Where the thumb is held. */
  const [heldMs, setHeldMs] = useState<number>()
  if (visibility === 'hidden') return null

  function release() {
    if (heldMs !== undefined) player.seek(heldMs)
    setHeldMs(undefined)
    bars.keep()
  }

  const shownMs = heldMs ?? positionMs
  return (
    <div className={styles.bars} data-fading={visibility === 'fading' || undefined}>
      <div className={styles.top}>
        <IconButton label={sprintf('Back')} className={styles.back} onClick={onBack}>
          <LineIcon path={signs.left} />
        </IconButton>
        <span className={styles.title}>{title}</span>
      </div>
      {/* Time runs from left to right in every language, as dragging over the picture does. */}
      <div className={styles.bottom} dir="ltr">
        <IconButton label={isPlaying ? sprintf('Pause') : sprintf('Play')} onClick={onPlayOrPause}>
          <LineIcon path={isPlaying ? signs.pause : signs.play} size={26} />
        </IconButton>
        {durationMs !== undefined && (
          // biome-ignore lint/a11y/noStaticElementInteractions: only watches how the slider in it is used
          <div
            className={styles.slider}
            onPointerDown={() => bars.hold()}
            onPointerUp={release}
            onPointerCancel={release}
            onKeyUp={release}
          >
            <Slider
              label={sprintf('Position')}
              valueText={formatDuration(shownMs)}
              value={shownMs}
              max={durationMs}
              divisions={100}
              onChange={setHeldMs}
            />
          </div>
        )}
        <span className={styles.time}>
          {durationMs === undefined
            ? formatDuration(shownMs)
            : `${formatDuration(shownMs)}/${formatDuration(durationMs)}`}
        </span>
        <IconButton label={isTurned ? sprintf('Exit full screen') : sprintf('Full screen')} onClick={onTurn}>
          <LineIcon path={isTurned ? icons.reduce : icons.enlarge} />
        </IconButton>
      </div>
    </div>
  )
}
