/*
 * Draws the cover of an article's film, a spinner while it loads and the buttons to jump, play and
 * pause. The lesson knows whether playback goes on, where it stands and whether it is finished,
 * the player knows the status and the mode, and one VideoBars keeps whether the controls are
 * shown, fading or hidden. Two effects tie the bars to playback, and each button calls keep() on
 * them after its own action. In the 'youtube' mode none of these buttons is drawn.
 */
import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { isFramed } from '#/model/articleplayer/ArticleSources'
import { IconButton } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { Visual } from '#/ui/visual'
import { articleFilm } from '#/views/articles/articleFilm'
import { VideoBars } from '#/views/video/VideoBars'
import type { ArticleLesson } from './ArticleLesson'
import { useGround } from './presentation/ground'
import styles from './VideoPlayerArea.module.css'

const jumps = {
  back: 'M4 4v5h5M4.500 9a8.500 8.500 0 1 1-.8 5',
  forward: 'M20 4v5h-5M19.500 9a8.500 8.500 0 1 0 .8 5',
}

/**
 * The number on the buttons is worked out from it (10_000 / 1000 = 10), but the labels "Back 10
 * seconds" and "Forward 10 seconds" are fixed texts and must change along with it.
 */
const jumpMs = 10_000

interface VideoPlayerAreaProps {
  cover: string | null
  lesson: ArticleLesson
  onToggle: () => void
}

/** The film of an article above its text. A tap shows its controls for a while; players of other sites get the taps themselves. */
export function VideoPlayerArea({ cover, lesson, onToggle }: VideoPlayerAreaProps) {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const clock = useService(Clock)
  // The initialiser runs on the first render only, so one VideoBars lasts as long as the area. One
  // made in each render would forget its state and set off both effects every time.
  const [bars] = useState(() => new VideoBars(clock))
  const visibility = useStore(bars, (state) => state.status)
  // The value is the lesson's, but the subscription is to the player, whose changes cause it to be
  // read again.
  const isGoingOn = useStore(player, () => lesson.isGoingOn)
  const isLoading = useStore(player, ({ status }) => status === 'loading')
  const mode = useStore(player, (state) => state.mode)
  const isFinished = useStore(lesson, (state) => state.isFinished)
  const ground = useGround() // it lies outside of the page
  // Only the cleanup does something: hold() runs when the area goes away.
  useEffect(() => () => bars.hold(), [bars])
  // They go when it plays, and come at its end.
  useEffect(() => {
    // Read from the store and not from visibility: as a dependency, that would run the effect
    // after a tap during playback and hide the controls at once. The check comes first because
    // toggle() only flips; "fading" counts as not shown.
    const isShown = bars.state.status === 'shown'
    if ((isGoingOn && isShown) || (isFinished && !isShown)) bars.toggle()
  }, [bars, isGoingOn, isFinished])

  const jump = (way: 'back' | 'forward', label: TextKey) => (
    <IconButton
      label={sprintf(label)}
      onClick={() => {
        // Without a known duration nothing is sought, but the controls are still kept. Otherwise
        // the target stays within the film: in one of 60000 ms, back from 4000 gives 0 and not
        // -6000, and forward from 55000 gives 60000.
        const { durationMs } = lesson
        if (durationMs)
          lesson.seek(Math.min(durationMs, Math.max(0, lesson.positionMs + (way === 'back' ? -jumpMs : jumpMs))))
        bars.keep()
      }}
    >
      <LineIcon path={jumps[way]} size={40} />
      <span className={styles.seconds}>{jumpMs / 1000}</span>
    </IconButton>
  )
  return (
    <div className={styles.area} style={cover ? { backgroundImage: `url(${JSON.stringify(cover)})` } : {}}>
      <Visual of={articleFilm}>
        <div className={styles.cover} data-open={isFramed(mode) || undefined} style={ground} dir="ltr">
          {!isFramed(mode) && (
            <button
              type="button"
              className={styles.toucher}
              aria-label={sprintf('Controls')}
              onClick={() => bars.toggle()}
            />
          )}
          {isLoading && <Spinner size={24} />}
          {mode !== 'youtube' && visibility !== 'hidden' && (
            <div className={styles.controls} data-fading={visibility === 'fading' || undefined}>
              {jump('back', 'Back 10 seconds')}
              <IconButton
                label={sprintf(isGoingOn ? 'Pause' : 'Play')}
                onClick={() => {
                  onToggle()
                  bars.keep()
                }}
              >
                <LineIcon path={isGoingOn ? signs.pause : signs.play} size={56} strokeWidth={isGoingOn ? 3 : 1.8} />
              </IconButton>
              {jump('forward', 'Forward 10 seconds')}
            </div>
          )}
        </div>
      </Visual>
    </div>
  )
}
