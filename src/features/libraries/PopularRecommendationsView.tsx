import { useEffect, useRef, useState } from 'react'
import { useLatest, useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { RecommendedAlbums } from '#/model/libraries/RecommendedAlbums'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow, LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import { openAlbum } from '#/views/libraries/openAlbum'
import { findStripPage } from './findStripPage'
import styles from './PopularRecommendationsView.module.css'

const mostDots = 4

/** The libraries that the server suggests, side by side. Without any it takes no room. */
export function PopularRecommendationsView() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const localizations = useService(AppLocalizations)
  const albums = useStore(useService(AlbumProvider), (state) => state.albums)
  const ids = useStore(useService(RecommendedAlbums), (state) => state.ids)
  const recommended = ids.flatMap((id) => albums.get(id) ?? [])
  const { strip, page, pages, follow } = useStripPage(recommended.length)
  if (recommended.length === 0) return null
  const openAll = () => void navigator.navigateTo('/featuredAlbums')
  return (
    <section>
      <div className={styles.head}>
        <h2>{sprintf('home.Recommended')}</h2>
        <button type="button" className={`${CommonStyle.pressable} ${styles.more}`} onClick={openAll}>
          <span className={styles.dots} aria-hidden="true">
            {Array.from({ length: Math.min(pages, mostDots) }, (_, dot) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a page is its number
              <span key={dot} data-current={dot === page || undefined} />
            ))}
          </span>
          {sprintf('More')}
          <Arrow size={10} />
        </button>
      </div>
      <div ref={strip} className={`${styles.strip} ${CommonStyle.softSides}`} onScroll={follow}>
        {recommended.map((album) => (
          <button
            key={album.id}
            type="button"
            className={`${CommonStyle.pressable} ${styles.card}`}
            onClick={() => void openAlbum(navigator, album)}
          >
            <AlbumCover url={album.coverImage} width="100%" height={91} />
            <span className={styles.texts}>
              <b className={CommonStyle.clamped} dir="auto">
                {localizations.text(album.name)}
              </b>
              {sprintf('%s articles', album.articleCount)}
            </span>
          </button>
        ))}
        <button type="button" className={`${CommonStyle.pressable} ${styles.card} ${styles.last}`} onClick={openAll}>
          <LineIcon path="M5 12h.01M12 12h.01M19 12h.01" size={28} strokeWidth={3} />
          {sprintf('More')}
        </button>
      </div>
    </section>
  )
}

/** Which part of the strip is seen. */
function useStripPage(count: number) {
  const strip = useRef<HTMLDivElement>(null)
  const [{ page, pages }, setSeen] = useState({ page: 0, pages: 0 })
  const follow = () => {
    if (!strip.current?.clientWidth) return
    const { clientWidth: widthPx, scrollLeft } = strip.current
    const now = findStripPage({ widthPx, scrolledPx: Math.abs(scrollLeft), count }) // below zero from right to left
    setSeen((seen) => (seen.page === now.page && seen.pages === now.pages ? seen : now))
  }
  const latest = useLatest(follow)
  useEffect(() => {
    if (count === 0 || !strip.current) return
    const observer = new ResizeObserver(() => latest.current()) // it may be filled while another tab is seen
    observer.observe(strip.current)
    return () => observer.disconnect()
  }, [count, latest])
  return { strip, page, pages, follow }
}
