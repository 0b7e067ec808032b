import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import CommonStyle from '#/ui/controls/common.module.css'
import { Dialogs } from '#/ui/dialog'
import { SwipeRow, useSwipeActions } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import { AlbumMark } from '#/views/libraries/AlbumMark'
import { openAlbum } from '#/views/libraries/openAlbum'
import styles from './AlbumListItem.module.css'
import { RowTexts } from './RowTexts'

interface AlbumListItemProps {
  album: ArticleAlbum
  /** Tells shared libraries and those of others apart. */
  showMarks?: boolean
  /** What a swipe uncovers. */
  onEdit?: (album: ArticleAlbum) => void
  onDelete?: (album: ArticleAlbum) => void
}

/** A library in a list. */
export function AlbumListItem({ album, showMarks = false, onEdit, onDelete }: AlbumListItemProps) {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const navigator = useService(Navigator)
  const isDeleted = ArticleAlbum.isDeleted(album)

  const open = () => {
    if (!isDeleted) return void openAlbum(navigator, album)
    void dialogs.showNoticeDialog({
      message: sprintf('Sorry, this learning library has been deleted by the author and is no longer available.'),
      positiveText: sprintf('OK'),
    })
  }
  const actions = useSwipeActions({
    edit: onEdit && (() => onEdit(album)),
    delete: onDelete && (() => onDelete(album)),
  })
  return (
    <SwipeRow actions={actions}>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.row}`}
        data-deleted={isDeleted || undefined}
        onClick={open}
      >
        <AlbumCover url={album.coverImage} />
        <RowTexts name={album.name}>
          {sprintf('%s articles', album.articleCount)}
          {showMarks && <AlbumMark album={album} size={14} />}
        </RowTexts>
      </button>
    </SwipeRow>
  )
}
