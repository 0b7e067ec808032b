import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { success } from '#/base/Outcome'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { makeArticle } from '#/model/articles/testing'
import { AppConfig } from '#/model/config/AppConfig'
import { renderStack } from '#/ui/testing/renderStack'
import { ArticleSubtitleModifyPage } from './ArticleSubtitleModifyPage'

test('a transcript that is longer than a text may be keeps its end when it is corrected', async () => {
  const { services, navigator } = await renderStack('The first page')
  const article = makeArticle({ id: 'a', content: 'one two three four five' })
  services
    .add(AppConfig, () => ({ serverConfig: { articleMaxLength: 3 } }) as AppConfig)
    .add(
      ArticleRepository,
      () => ({ getStudyArticleById: async () => success(article) }) as unknown as ArticleRepository,
    )
    .add(ArticleAssets, () => ({ getSentences: async () => undefined }) as unknown as ArticleAssets)
    .add(StudyArticleProvider, () => ({}) as StudyArticleProvider)
  navigator.open({ content: <ArticleSubtitleModifyPage id="a" /> })
  const field = page.getByRole('textbox')
  await expect.element(field).toHaveValue(article.content)
  await userEvent.fill(field, `${article.content} six`)
  await expect.element(field).toHaveValue(`${article.content} six`)
})
