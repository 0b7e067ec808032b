import { useBusy, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { IconButton } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { usePlaybackFailure } from '#/views/articles/usePlaybackFailure'
import { lines } from './lines'
import styles from './MiniPlayer.module.css'
import { usePlayerLook } from './usePlayerLook'

/** Plays and pauses the article, and shows how that goes. */
export function CoverButton() {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const tellFailure = usePlaybackFailure()
  const look = usePlayerLook()
  const isGoingOn = useStore(player, () => player.isGoingOn)
  const [isStarting, whileStarting] = useBusy()

  const toggle = async () => {
    if (isGoingOn) return player.pause()
    if (!isStarting && !(await whileStarting(player.play()))) await tellFailure()
  }
  return (
    <IconButton
      label={sprintf(isGoingOn ? 'Pause' : 'Play')}
      className={styles.cover}
      data-failed={look === 'failed' || undefined}
      onClick={() => void toggle()}
    >
      {look === 'loading' ? (
        <Spinner size={18} />
      ) : (
        <LineIcon path={lines[look]} size={look === 'failed' ? 20 : 24} strokeWidth={look === 'pause' ? 3 : 1.8} />
      )}
    </IconButton>
  )
}
