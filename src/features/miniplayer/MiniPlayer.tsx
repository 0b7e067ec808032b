/*
 * Draws a small player that is pulled up and down along a vertical track, and opens from a tab to
 * a bar with the title, the playlist and a way back. Two states live apart: whether the bar is
 * open, which lasts as long as the component is mounted, and the place, which `usePlace` reads
 * from the preferences and writes back when a pull ends. During a pull only the offset from the
 * settled place changes. Both reach the stylesheet as custom properties.
 */
import { useDrag } from '@use-gesture/react'
import { type CSSProperties, useRef, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { Article } from '#/model/articles/Article'
import { Preferences } from '#/platform/Preferences'
import { IconButton } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { openArticle } from '#/views/articles/openArticle'
import { CoverButton } from './CoverButton'
import { lines } from './lines'
import styles from './MiniPlayer.module.css'
import { PlaylistBottomSheet } from './PlaylistBottomSheet'
import { usePlayedArticle } from './usePlayedArticle'

const storageKey = 'mini_player_snap_index'
const usualPlace = 3
const lastPlace = 9
/**
 * Keeps a place within 0 and 9, so a stored 12 is taken as 9 and a fling at either end stays
 * there.
 */
const clampPlace = (place: number) => Math.min(lastPlace, Math.max(0, place))
/** So far it can be pulled beyond its ends. */
const slack = 20
/** Pixels in a millisecond; a faster finger sends it on by one place, wherever it lets go. */
const flingSpeed = 0.3

/** A tab at the right edge, which opens to a bar with the title. It can be pushed up and down, and stays where it was left. */
export function MiniPlayer({ isHidden }: { isHidden: boolean }) {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const navigator = useService(Navigator)
  const sheets = useService(Sheets)
  const [isOpen, setOpen] = useState(false)
  const { track, bind, style, isPulled } = usePlace()
  const article = usePlayedArticle()
  const title = article ? Article.getFullTitle(article).trim() : ''

  // The album and whether the player is at rest go along to the page. Without an article a tap
  // does nothing.
  const openPage = () =>
    article && void openArticle(navigator, article, player.state.queue.album ?? undefined, !player.isGoingOn)
  const showPlaylist = () =>
    void sheets.showCustomModalBottomSheet(<PlaylistBottomSheet />, { label: sprintf('PlayList') })

  return (
    <div ref={track} className={styles.track} hidden={isHidden}>
      <section
        {...bind()}
        aria-label={sprintf('Player')}
        className={styles.tab}
        style={style}
        data-open={isOpen || undefined}
        data-pulled={isPulled || undefined}
      >
        {!isOpen && (
          <button type="button" className={styles.opener} aria-label={sprintf('Expand')} onClick={() => setOpen(true)}>
            <LineIcon path={lines.left} size={18} />
          </button>
        )}
        <CoverButton />
        {isOpen && (
          <>
            <button type="button" className={styles.title} onClick={openPage}>
              <bdi>{title || sprintf('Untitled')}</bdi>
            </button>
            <IconButton label={sprintf('PlayList')} className={styles.button} onClick={showPlaylist}>
              <LineIcon path={lines.list} size={18} />
            </IconButton>
            <IconButton label={sprintf('Collapse')} className={styles.button} onClick={() => setOpen(false)}>
              <LineIcon path={lines.right} size={18} />
            </IconButton>
          </>
        )}
      </section>
    </div>
  )
}

/** One of ten places along the edge, which the learner's finger chooses. */
function usePlace() {
  const preferences = useService(Preferences)
  const track = useRef<HTMLDivElement>(null)
  // The stored place is read once, at mounting. Later changes go from this state to the
  // preferences, not the other way.
  const [place, setPlace] = useState(() => clampPlace(preferences.getNumber(storageKey) ?? usualPlace))
  const [pulled, setPulled] = useState<number>()

  const bind = useDrag(
    ({ tap, movement: [, down], velocity: [, speed], direction: [, way], last, canceled, currentTarget }) => {
      if (tap || !track.current || !(currentTarget instanceof HTMLElement)) return
      // The way that the tab can go. It is 0 when the track is no higher than the tab.
      const range = Math.max(0, track.current.clientHeight - currentTarget.offsetHeight)
      // Heights count from the low end, so place 0 is at the bottom and 9 at the top; `down` is
      // therefore subtracted. `place` changes only when the finger lets go, so the start holds
      // still during a pull.
      const start = (range * place) / lastPlace
      const height = Math.min(range + slack, Math.max(-slack, start - down))
      if (!last) return setPulled(height - start)
      setPulled(undefined)
      // A pull that was broken off goes back to where it began, and nothing is stored.
      if (canceled) return
      // Rounds to the nearest place, a half going down. With a range of 450 and place 3 the start
      // is 150; 80 pixels up give 230, which is 4.6 places, and so 5. Without a range there is
      // nothing to divide by, and the place is kept.
      const nearest = range > 0 ? Math.ceil((height / range) * lastPlace - 0.5) : place
      // Upwards `way` is -1, which makes the place one higher. The clamp is also needed for
      // `nearest`, because the slack lets the height go beyond the range.
      const next = clampPlace(speed > flingSpeed ? place - way : nearest)
      setPlace(next)
      preferences.set(storageKey, String(next))
    },
    { axis: 'y', filterTaps: true, pointer: { keys: false } },
  )
  const style = { '--place': place / lastPlace, '--pulled': `${pulled ?? 0}px` } as CSSProperties
  return { track, bind, style, isPulled: pulled !== undefined }
}
