import { useService } from '#/base/react'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { StudyProgressProvider } from '#/model/articles/StudyProgressProvider'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { openArticle } from '#/views/articles/openArticle'
import { useArticleCreation } from '#/views/articles/useArticleCreation'

/** The article that the server has for those who have none of their own. */
const firstArticle = '0'

/** Goes on where the server says, or with the first article that is ready. Who has none makes one. */
export function useStartLearning() {
  const navigator = useService(Navigator)
  const progress = useService(StudyProgressProvider)
  const articles = useService(StudyArticleProvider)
  const repository = useService(ArticleRepository)
  const { handleDeepLink } = useService(DeepLinkService)
  const create = useArticleCreation()
  const isOnTop = useIsOnTop()
  return async () => {
    const address = progress.state.progress.studyToPageUrl
    if (address) return handleDeepLink(address)
    const own = articles.state.items.find(({ status }) => status === 'DONE')
    const answer = own ? undefined : await repository.getStudyArticleById(firstArticle, { showError: false })
    if (!isOnTop()) return
    const article = own ?? (answer?.ok ? answer.value : undefined)
    if (article) void openArticle(navigator, article)
    else if (await create()) await navigator.navigateTo('/articles?filter=all')
  }
}
