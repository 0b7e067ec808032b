import { getDateTimeFormUTCDateTime } from '#/base/dates/serverTime'
import { useSprintf } from '#/i18n/react'
import type { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import { LineIcon } from '#/ui/icon'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import styles from './AlbumPoster.module.css'

const listSign = 'M8 6h12M8 12h12M8 18h12M4 6h.01M4 12h.01M4 18h.01'
const calendarSign = 'M5 6h14v14H5zM5 10.5h14M9 3.5v4M15 3.5v4'

/** What a learning library is about. */
export function AlbumPoster({ album }: { album: ArticleAlbum }) {
  const sprintf = useSprintf()
  return (
    <div className={styles.album}>
      <div className={styles.head}>
        <AlbumCover url={album.coverImage} width="6.25em" height="6.25em" />
        <div>
          <h2 dir="auto">{album.name}</h2>
          <p>
            <LineIcon path={listSign} />
            {sprintf('%s articles', album.articleCount)}
          </p>
          <p>
            <LineIcon path={calendarSign} />
            {getDateTimeFormUTCDateTime(album.updateTime, 'yyyy-MM-dd')}
          </p>
        </div>
      </div>
      <p dir="auto" className={styles.description}>
        {album.description}
      </p>
    </div>
  )
}
