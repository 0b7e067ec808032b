import { useService, useStore } from '#/base/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import { Learner } from '#/model/session/Learner'
import { SortableList } from '#/ui/list'
import { AlbumListItem } from './AlbumListItem'
import styles from './MyAlbumsView.module.css'
import { useAlbumActions } from './useAlbumActions'

/** All libraries of the learner's list, own ones and favourites. */
export function AlbumContentView() {
  const provider = useService(AlbumProvider)
  const { ids, albums } = useStore(provider, (state) => state)
  const userId = useStore(useService(Learner), (state) => state.id)
  const { edit, remove, unfavorite } = useAlbumActions()
  const shown = ids.flatMap((id) => albums.get(id) ?? [])
  const move = (from: number, to: number) => {
    const [moved, target] = [shown[from], shown[to]]
    if (moved && target) void provider.reorderAlbums(moved.id, target.id)
  }
  return (
    <div className={styles.list}>
      <SortableList items={shown} keyOf={({ id }) => id} onMove={move}>
        {(album) => {
          const isOwn = ArticleAlbum.isCreator(album, userId)
          return (
            <AlbumListItem
              album={album}
              showMarks
              onEdit={isOwn ? (album) => void edit(album) : undefined}
              onDelete={(album) => void (isOwn ? remove : unfavorite)(album)}
            />
          )
        }}
      </SortableList>
    </div>
  )
}
