import { unknown } from 'valibot'
import type { JsonObject } from '#/base/json'
import { type Outcome, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import type { ApiFailure } from '#/data/http/ApiFailure'
import { dataList } from '#/data/http/DataList'
import { HttpManager } from '#/data/http/HttpManager'
import { FileUploads } from '#/data/uploads/FileUploads'
import { latestFirst } from '#/model/articles/ArticleRepository'
import { batchResultSchema } from '#/model/articles/BatchResult'
import { type ArticleAlbum, articleAlbumSchema } from './ArticleAlbum'

export interface AlbumTexts {
  readonly name: string
  readonly description: string
  readonly coverImage?: string
}

const pageSize = 20
const silently = { showError: false } as const // the lists have a place for it

/** The libraries at the server. What a learner changes tells by itself why it failed. */
export class AlbumRepository {
  static make = ({ get }: Services) => new AlbumRepository(get(HttpManager), get(FileUploads))

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly uploads: Pick<FileUploads, 'uploadImage'>,
  ) {}

  /** Those that the learner made and collects, in the learner's order. */
  async getAlbums(): Promise<Outcome<readonly ArticleAlbum[], ApiFailure>> {
    const answer = await this.http.ask('/v1/learn/album/list', dataList(articleAlbumSchema), silently)
    if (!answer.ok) return answer
    return success(
      answer.value.records.toSorted(
        (one, other) => other.order - one.order || latestFirst(one.updateTime, other.updateTime),
      ),
    )
  }

  getRecommendedAlbums = () => this.http.ask('/v1/learn/album/recommended', dataList(articleAlbumSchema), silently)

  getFeaturedAlbums({ keyword, ...place }: { keyword: string; page: number; lastListId?: string }) {
    const params = { ...(keyword && { keyword }), pageSize, ...place }
    return this.http.ask('/v1/learn/album/featured', dataList(articleAlbumSchema), { params, ...silently })
  }

  getAlbum = (id: string) => this.http.ask('/v1/learn/album/info', articleAlbumSchema, { params: { id }, ...silently })

  /** Answers with the address of the picture. */
  async uploadCover(picture: File): Promise<string | undefined> {
    const answer = await this.uploads.uploadImage(picture)
    return answer.ok ? answer.value : undefined
  }

  createAlbum = (texts: AlbumTexts) =>
    this.http.ask('/v1/learn/album/create', articleAlbumSchema, { method: 'POST', json: { ...texts } })

  updateAlbum = (id: string, texts: AlbumTexts) => this.#change('/v1/learn/album/update', { id, ...texts })

  deleteAlbum = (id: string) => this.http.ask(`/v1/learn/album/delete?id=${encodeURIComponent(id)}`, unknown())

  updateAlbumsOrder = (ids: readonly string[]) => this.#change('/v1/learn/album/order', { ids })

  collectAlbum = (albumId: string) =>
    this.http.ask('/v1/learn/album/favorite', unknown(), { method: 'POST', form: { albumId } })

  unCollectAlbum = (albumId: string) =>
    this.http.ask('/v1/learn/album/favorite/delete', unknown(), { method: 'POST', form: { albumId } })

  addArticlesToAlbum = (albumId: string, articleIds: readonly string[]) =>
    this.http.ask('/v2/learn/album/articles/add', batchResultSchema, { method: 'POST', json: { albumId, articleIds } })

  removeArticlesFromAlbum(albumId: string, articleIds: readonly string[]) {
    const options = { method: 'POST', json: { albumId, articleIds } } as const
    return this.http.ask('/v2/learn/album/articles/delete', batchResultSchema, options)
  }

  /** All articles of a library, in their new order. */
  updateArticleOrder = (albumId: string, articleIds: readonly string[]) =>
    this.#change('/v1/learn/album/article/order', { albumId, articleIds })

  #change(path: string, json: JsonObject) {
    return this.http.ask(path, unknown(), { method: 'POST', json })
  }
}
