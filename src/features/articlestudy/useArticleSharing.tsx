/*
 * Asks how an article is to be shared and then navigates to the matching share page. The value
 * picked in the sheet is also the last part of the route, so both have to change together. The
 * returned function takes the article and its sentences when it is called, not when the hook runs.
 */
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { ArticleIcon } from '#/views/articles/articleIcons'

/** Opens the page that shares an article: as a whole, or some sentences of it. */
export function useArticleSharing() {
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
  return async ({ id }: Article, sentences: readonly ArticleSentence[]) => {
    // An article without sentences, or with nothing but blank ones, offers nothing to select, so
    // it skips the picker and goes straight to the poster of the whole.
    const page = sentences.some(({ sentence }) => sentence.trim()) ? await pickPage() : 'article'
    // Closing the picker without a choice leaves `page` empty, and the learner stays here.
    if (page) void navigator.navigateTo(`/share/${page}?id=${encodeURIComponent(id)}`)
  }
}
