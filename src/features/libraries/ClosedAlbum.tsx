import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { Button } from '#/ui/controls'
import { EmptyView } from '#/ui/loading'
import { Navigator, useRoute } from '#/ui/navigator'
import { HomeButton } from '#/ui/page'

/** Stands in the place of a library that others no longer see. Who has collected it may let it go. */
export function ClosedAlbum({ id }: { id: string }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id: routeId } = useRoute()
  const provider = useService(AlbumProvider)
  const collected = useStore(provider, ({ ids, albums }) => (ids.includes(id) ? albums.get(id) : undefined))
  return (
    <EmptyView
      text={sprintf('Learning library not found')}
      hint={sprintf('It was deleted, or its author no longer shares it.')}
    >
      {collected ? (
        <Button onClick={async () => void ((await provider.unCollectAlbum(collected)) && navigator.close(routeId))}>
          {sprintf('UnFavorite')}
        </Button>
      ) : (
        <HomeButton />
      )}
    </EmptyView>
  )
}
