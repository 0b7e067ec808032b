import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import type { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import { Dialogs, useDeletionQuestion } from '#/ui/dialog'
import { Navigator } from '#/ui/navigator'

/** What a learner does with a library of the list. Each answers whether it is done. */
export function useAlbumActions() {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const confirmDeletion = useDeletionQuestion()
  const navigator = useService(Navigator)
  const albums = useService(AlbumProvider)
  return {
    edit: ({ id }: ArticleAlbum) => navigator.navigateTo(`/editAlbum?id=${encodeURIComponent(id)}`),

    async remove(album: ArticleAlbum): Promise<boolean> {
      const isConfirmed = await confirmDeletion(
        sprintf('Once the learning library is deleted, it cannot be recovered. \nAre you sure you want to delete it?'),
      )
      return isConfirmed && albums.removeAlbum(album)
    },

    async unfavorite(album: ArticleAlbum): Promise<boolean> {
      const isConfirmed = await dialogs.showNoticeDialog({
        message: sprintf('Are you sure you want to unfavorite this learning library?'),
        positiveText: sprintf('YES'),
        negativeText: sprintf('NO'),
      })
      return isConfirmed && albums.unCollectAlbum(album)
    },
  }
}
