import { useEffect, useRef } from 'react'
import { Clock } from '#/base/Clock'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { isVisual } from '#/model/articleplayer/ArticleSources'
import { GlobalRouteObserver } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { ElementHost, LastingSurface } from '#/ui/visual'
import { articleFilm } from '#/views/articles/articleFilm'
import { MiniPlayer } from './MiniPlayer'
import { usePlayedArticle } from './usePlayedArticle'

/** Whether the name is that of home itself: "/home", "home", "/home?tab=1". */
const isHome = (name: string | null | undefined) => /^\/?home(\?|$)/.test(name ?? '')

/** The film of the article that plays, and the small player at the edge of home. */
export function PlayerLayer() {
  const player = useService(ArticlePlayer)
  const observer = useService(GlobalRouteObserver)
  const hasTrack = usePlayedArticle() !== undefined
  const isSeenOnPage = useStore(player, ({ context, mode }) => context === 'detail' && isVisual(mode))
  const surface = useStore(player, () => player.surface)
  const isAtHome = useStore(observer.currentRouteNotifier, ({ value }) => isHome(value?.name))
  const isCovered = useStore(observer.popupRouteCountNotifier, ({ value }) => value > 0)
  useWaitingNotice(player)
  useFilmNotice(player)
  useRoomBelowHome(hasTrack)

  return (
    <>
      <LastingSurface id={articleFilm}>
        <ElementHost element={surface} />
      </LastingSurface>
      {hasTrack && <MiniPlayer isHidden={!isAtHome || isCovered || isSeenOnPage} />}
    </>
  )
}

/** To find a place in what has come already takes a moment, too. */
const silenceMs = 1000

/** In a tunnel, the learner wouldn't know why it is silent. */
function useWaitingNotice(player: ArticlePlayer) {
  const clock = useService(Clock)
  const { showToast } = useService(Toasts)
  const sprintf = useLatest(useSprintf())
  const isWaiting = useStore(player, ({ status }) => status === 'waiting')
  useEffect(() => {
    if (!isWaiting) return
    return clock.after(silenceMs, () =>
      showToast(sprintf.current('No connection. It goes on as soon as there is one.')),
    )
  }, [isWaiting, clock, showToast, sprintf])
}

/** Who expects the film of another site hears why there is only a voice, once there is one: in a tunnel, neither comes. */
function useFilmNotice(player: ArticlePlayer) {
  const { showToast } = useService(Toasts)
  const sprintf = useLatest(useSprintf())
  const missingId = useStore(
    player,
    (state) => state.isFilmMissing && state.status === 'playing' && player.track?.articleId,
  )
  const told = useRef<string>(undefined)
  useEffect(() => {
    if (missingId && missingId !== told.current)
      showToast(sprintf.current('The site of this film doesn’t answer. You hear its text read aloud instead.'))
    told.current = missingId || told.current
  }, [missingId, showToast, sprintf])
}

/** The end of home's list can be scrolled past the player. */
function useRoomBelowHome(isNeeded: boolean) {
  useEffect(() => {
    const { style } = document.documentElement
    if (isNeeded) style.setProperty('--player-room', '80px')
    return () => void style.removeProperty('--player-room')
  }, [isNeeded])
}
