import { unknown } from 'valibot'
import type { JsonObject } from '#/base/json'
import type { Services } from '#/base/Services'
import { dataList } from '#/data/http/DataList'
import { HttpManager } from '#/data/http/HttpManager'
import { articleCategorySchema } from './ArticleCategory'
import { batchResultSchema } from './BatchResult'

/** The learner's groups of articles at the server, and what they hold. */
export class ArticleGroups {
  static make = ({ get }: Services) => new ArticleGroups(get(HttpManager))

  constructor(private readonly http: Pick<HttpManager, 'ask'>) {}

  /** The largest place first. */
  async getArticleCategories() {
    const answer = await this.http.ask('/v1/learn/article/category/list', dataList(articleCategorySchema), {
      showError: false, // the list has a place for it
    })
    if (!answer.ok) return answer
    return { ok: true as const, value: answer.value.records.toSorted((one, other) => other.order - one.order) }
  }

  createArticleCategory = (name: string) =>
    this.http.ask('/v1/learn/article/category/create', articleCategorySchema, { method: 'POST', json: { name } })

  updateArticleCategory(id: string, name: string) {
    const options = { method: 'POST', json: { id, name }, showError: false } as const
    return this.http.ask('/v1/learn/article/category/update', articleCategorySchema, options)
  }

  deleteArticleCategory = (id: string) =>
    this.http.ask(`/v1/learn/article/category/delete?id=${encodeURIComponent(id)}`, unknown())

  /** All groups, in their new order. */
  updateArticleCategoriesOrder = (ids: readonly string[]) => this.#change('category/order', { ids })

  /** All articles of a group, in their new order. */
  updateArticleOrder = (categoryId: string, articleIds: readonly string[]) =>
    this.#change('category/article/order', { categoryId, articleIds })

  /** Into no group in particular without one. */
  addToArticleList = (articleId: string, categoryId?: string) =>
    this.#change('favorite', { articleId, ...(categoryId !== undefined && { categoryId }) })

  removeFromArticleList = (articleId: string, categoryId?: string) =>
    this.#change('favorite/delete', { articleId, categoryId: categoryId ?? null })

  addToFavorites(articleIds: readonly string[], categoryId?: string) {
    const json = { articleIds, categoryId: categoryId ?? null }
    return this.http.ask('/v2/learn/article/favorite', batchResultSchema, { method: 'POST', json })
  }

  #change(path: string, json: JsonObject) {
    return this.http.ask(`/v1/learn/article/${path}`, unknown(), { method: 'POST', json })
  }
}
