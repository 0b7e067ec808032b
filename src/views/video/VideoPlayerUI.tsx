import { useDrag } from '@use-gesture/react'
import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { Clock } from '#/base/Clock'
import { formatDuration } from '#/base/dates/formatDate'
import { useService, useServices, useStore } from '#/base/react'
import type { Off } from '#/base/Store'
import { useSprintf } from '#/i18n/react'
import { FilmPlayer } from '#/model/video/FilmPlayer'
import { Spinner } from '#/ui/loading'
import { useBackSteps, useRouteEvents } from '#/ui/navigator'
import { ElementHost, Visual } from '#/ui/visual'
import { VideoBars } from './VideoBars'
import { VideoControls } from './VideoControls'
import styles from './VideoPlayerUI.module.css'

interface VideoPlayerUIProps {
  /** A web address or a file; nothing as long as it is on its way. */
  source: string | Blob | undefined
  title?: string
  onBack: () => void
}

/** A second tap within this time plays or pauses, so that a single one counts only after it. */
const doubleTapMs = 250

/** A film with all that it takes to watch it, as large as the box around it. It plays as soon as it can. */
export function VideoPlayerUI({ source, title = '', onBack }: VideoPlayerUIProps) {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const services = useServices()
  const [player] = useState(() => FilmPlayer.open(services, title))
  const [bars] = useState(() => new VideoBars(clock))
  const status = useStore(player, (state) => state.status)
  const [isTurned, setTurned] = useState(false)
  const [target, setTarget] = useState<{ share: number; isBack: boolean }>()
  const tap = useRef<Off>(undefined)
  useBackSteps(isTurned ? 1 : 0, () => setTurned(false))
  useRouteEvents({ didPushNext: () => player.pause() })

  useEffect(() => (source === undefined ? undefined : player.open(source)), [player, source])
  useEffect(() => () => tap.current?.(), [])

  function playOrPause() {
    if (player.isGoingOn) player.pause()
    else player.play()
    bars.keep()
  }

  function finishTap({ detail }: MouseEvent) {
    const isSecond = tap.current !== undefined
    tap.current?.()
    tap.current = undefined
    if (isSecond) return playOrPause()
    tap.current = clock.after(doubleTapMs, () => {
      tap.current = undefined
      bars.toggle(detail === 0) // by the keyboard or a screen reader
    })
  }

  const bind = useDrag(
    ({ xy, initial, axis, first, last, canceled, tap: isTap, currentTarget, memo }) => {
      const { durationMs, positionMs } = player.state
      // A turned player has its left end at the top of the screen.
      const along = isTurned && innerHeight > innerWidth ? 1 : 0
      if (isTap || axis !== 'xy'[along] || !durationMs || !(currentTarget instanceof HTMLElement)) return
      const from: number = first ? positionMs / durationMs : memo
      const distance = xy[along] - initial[along]
      const share = Math.min(1, Math.max(0, Math.round((from + distance / currentTarget.offsetWidth) * 100) / 100))
      setTarget(last ? undefined : { share, isBack: distance < 0 })
      if (last && !canceled) player.seek(share * durationMs)
      return from
    },
    { axis: 'lock', filterTaps: true, pointer: { keys: false } },
  )

  const { durationMs } = player.state
  return (
    <Visual>
      <div className={styles.player} data-turned={isTurned || undefined} data-status={status} data-testid="video">
        <ElementHost element={player.surface} />
        {(status === 'idle' || status === 'loading') && (
          <span className={styles.message}>
            <Spinner size={30} label={sprintf('Loading')} />
          </span>
        )}
        {status === 'failed' && (
          <p className={styles.message} role="alert">
            {sprintf('Loading error')}
          </p>
        )}
        <button
          {...bind()}
          type="button"
          className={styles.touch}
          aria-label={sprintf('Show or hide the controls')}
          onClick={finishTap}
        />
        {target && durationMs && (
          <p className={styles.target}>
            {target.isBack
              ? sprintf('Rewind to: %s', `${Math.round(target.share * 100)}%`)
              : sprintf('Forward to: %s', formatDuration(target.share * durationMs))}
          </p>
        )}
        <VideoControls
          player={player}
          bars={bars}
          title={title}
          isTurned={isTurned}
          onPlayOrPause={playOrPause}
          onTurn={() => {
            setTurned(!isTurned)
            bars.keep()
          }}
          onBack={() => (isTurned ? setTurned(false) : onBack())}
        />
      </div>
    </Visual>
  )
}
