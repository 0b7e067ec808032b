import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { ArticleIcon } from '#/views/articles/articleIcons'

/** Opens the pages on which an article or a library is shared. Nobody else sees anything before one of them shows its link. */
export function useSharePages() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const sheets = useService(Sheets)

  const pickPage = () =>
    sheets.showOptionsPicker<'article' | 'sentences'>({
      title: sprintf('Share method'),
      options: [
        {
          value: 'article',
          title: sprintf('Share article'),
          subtitle: sprintf('Generate the default article poster'),
          icon: <ArticleIcon name="document" />,
        },
        {
          value: 'sentences',
          title: sprintf('Select sentences'),
          subtitle: sprintf('Pick 1-5 sentences to generate a poster'),
          icon: <ArticleIcon name="text" />,
        },
      ],
    })
  return {
    async shareArticle(id: string, sentences: readonly ArticleSentence[]) {
      const hasText = sentences.some(({ sentence }) => sentence.trim())
      const page = hasText ? await pickPage() : 'article'
      if (page) await navigator.navigateTo(`/share/${page}?id=${encodeURIComponent(id)}`)
    },

    shareAlbum: (id: string) => navigator.navigateTo(`/share/album?id=${encodeURIComponent(id)}`),
  }
}
