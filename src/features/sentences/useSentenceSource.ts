import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { ArticleStore } from '#/model/articles/ArticleStore'
import { hasNavigableSource, parseSourcePosition } from '#/model/sentences/SentenceSource'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'

/** The way to where a sentence comes from. There is none for what the learner has typed. */
export function useSentenceSource(sentence: UserSentenceBookSentence): (() => Promise<void>) | undefined {
  const sprintf = useSprintf()
  const articles = useService(ArticleStore)
  const repository = useService(ArticleRepository)
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const showWordInfoDialog = useWordInfoDialog()
  const isOnTop = useIsOnTop()
  const { sourceType, sourceId } = sentence

  const openArticle = async (id: string) => {
    const isThere =
      articles.get(id) !== undefined || (await repository.getStudyArticleById(id, { showError: false })).ok
    if (!isOnTop()) return
    if (!isThere) return showToast(sprintf('Article has been deleted or is unavailable'))
    const index = parseSourcePosition(sentence)?.sentenceIndex
    const parameters = new URLSearchParams({ id, ...(Number.isInteger(index) && { sentenceIndex: String(index) }) })
    void navigator.navigateTo(`/article?${parameters}`)
  }
  if (!hasNavigableSource(sentence) || !sourceId) return undefined
  if (sourceType === 'article') return () => openArticle(sourceId)
  if (sourceType === 'word_example') return () => showWordInfoDialog(sourceId)
  return async () => showToast(sprintf(sourceType === 'reader' ? 'Reader source not supported' : 'Unknown source type'))
}
