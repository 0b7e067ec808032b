import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { RecommendedAlbums } from '#/model/libraries/RecommendedAlbums'
import { Icon, LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import CommonStyle from '#/ui/style/common.module.css'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import { openAlbum } from '#/views/libraries/openAlbum'
import styles from './PopularRecommendationsView.module.css'

/** The libraries that the server suggests, side by side. Without any it takes no room. */
export function PopularRecommendationsView() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const albums = useStore(useService(AlbumProvider), (state) => state.albums)
  const ids = useStore(useService(RecommendedAlbums), (state) => state.ids)
  const recommended = ids.flatMap((id) => albums.get(id) ?? [])
  if (recommended.length === 0) return null
  const openAll = () => void navigator.navigateTo('/featuredAlbums')
  return (
    <section>
      <div className={styles.head}>
        <h2>{sprintf('home.Recommended')}</h2>
        <button type="button" className={`${CommonStyle.pressable} ${styles.more}`} onClick={openAll}>
          {sprintf('More')}
          <Icon name="arrow_right" size={10} />
        </button>
      </div>
      <div className={`${styles.strip} ${CommonStyle.softSides}`}>
        {recommended.map((album) => (
          <button
            key={album.id}
            type="button"
            className={`${CommonStyle.pressable} ${styles.card}`}
            onClick={() => void openAlbum(navigator, album)}
          >
            <AlbumCover url={album.coverImage} width="100%" height={91} />
            <span className={styles.texts}>
              <b dir="auto">{album.name}</b>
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
