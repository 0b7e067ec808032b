import { useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import { Learner } from '#/model/session/Learner'
import { StatusView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import { AlbumPoster } from './AlbumPoster'
import { LinkRow } from './LinkRow'
import { SharePreview } from './SharePreview'

/** A learning library to hand on. */
export function AlbumSharePreviewPage({ id }: { id: string }) {
  const provider = useService(AlbumProvider)
  const userId = useStore(useService(Learner), (state) => state.id)
  const album = useStore(provider, ({ albums }) => albums.get(id))
  const [isLost, setLost] = useState(false)
  const load = async () => {
    setLost(false)
    setLost(!(await provider.refreshAlbumInfo(id)).ok)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    if (!album) void load()
  }, [])
  if (!album)
    return (
      <BasePage leading={<BackIconPanel />}>
        <StatusView status={isLost ? 'failed' : 'loading'} onRetry={() => void load()}>
          {null}
        </StatusView>
      </BasePage>
    )
  const cover = <AlbumCover url={album.coverImage} width={70} height={70} />
  return (
    <SharePreview
      item={{ kind: 'album', id }}
      title={album.name}
      isOwner={ArticleAlbum.isCreator(album, userId)}
      row={<LinkRow picture={cover} title={album.name} text={album.description ?? ''} />}
    >
      {() => <AlbumPoster album={album} />}
    </SharePreview>
  )
}
