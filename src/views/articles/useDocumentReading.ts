import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import { ArticleCreation } from '#/model/articles/ArticleCreation'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { Loading } from '#/ui/loading'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { openAlbum } from '#/views/libraries/openAlbum'

/**
 * Has the server read a document. It becomes the article of the answer, or a library if it is long, which opens. The answer is
 * false when the learner has been told why it is neither.
 */
export function useDocumentReading(): (file: File) => Promise<Article | undefined | false> {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const loading = useService(Loading)
  const articles = useService(StudyArticleProvider)
  const albums = useService(AlbumProvider)
  const creation = useService(ArticleCreation)
  const { showToast } = useService(Toasts)
  const isOnTop = useIsOnTop()
  return async (file) => {
    const answer = await loading.during(creation.createArticleFromFile(file), sprintf('Reading the text...'))
    if (!answer.ok) return false
    if ('article' in answer.value) return answer.value.article
    const { albumId, generation } = answer.value
    showToast(
      sprintf('A long text: %1s of %2s parts are being made.', generation.generatedCount, generation.totalSegments),
    )
    void articles.refreshData()
    void albums.refreshData()
    if (isOnTop()) void openAlbum(navigator, { id: albumId })
    return undefined
  }
}
