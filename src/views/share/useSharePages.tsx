import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import type { SharedItem } from '#/model/share/ShareRepository'
import { Sharing } from '#/model/share/Sharing'
import { Loading } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { ArticleIcon } from '#/views/articles/articleIcons'

/** Opens the pages on which an article or a library is shared, with its record made before. */
export function useSharePages() {
  const sprintf = useSprintf()
  const loading = useService(Loading)
  const navigator = useService(Navigator)
  const sharing = useService(Sharing)
  const sheets = useService(Sheets)

  const hasRecord = async (item: SharedItem) => {
    const overlay = loading.showLoading()
    const share = await sharing.createShare(item).finally(() => overlay.close())
    return share !== undefined
  }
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
      if (!(await hasRecord({ kind: 'article', id }))) return
      const hasText = sentences.some(({ sentence }) => sentence.trim())
      const page = hasText ? await pickPage() : 'article'
      if (page) await navigator.navigateTo(`/share/${page}?id=${encodeURIComponent(id)}`)
    },

    async shareAlbum(id: string) {
      if (await hasRecord({ kind: 'album', id }))
        await navigator.navigateTo(`/share/album?id=${encodeURIComponent(id)}`)
    },
  }
}
