import { type InferOutput, parse, pipe, transform, unknown } from 'valibot'
import { isJsonObject } from '#/base/json'
import type { Outcome } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { readableOnes, record } from '#/base/schema'
import { quietMoment } from '#/base/timing/whenIdle'
import type { ApiFailure } from '#/data/http/ApiFailure'
import { dataList } from '#/data/http/DataList'
import { HttpManager } from '#/data/http/HttpManager'
import { DictMode } from '#/model/profile/DictMode'
import { amount } from '#/model/studytime/StudyStats'
import { type Article, articleSchema } from './Article'
import { ArticleStore } from './ArticleStore'
import { studyProgressSchema } from './StudyProgress'

type Answer<Value> = Promise<Outcome<Value, ApiFailure>>

export interface ArticleQuery {
  readonly keyword?: string
  /** The learner's own, those that the learner shares, or those of others that the learner keeps. */
  readonly type?: 'create' | 'share' | 'favorite'
  /** "album" asks for the articles of a library, "playlist" for those of a group. */
  readonly source?: 'all' | 'album' | 'playlist'
  readonly albumId?: string
  readonly categoryId?: string
  readonly pageSize?: number
  /** For a further page: the `lastId` of the one before, and its own number. */
  readonly lastListId?: string
  readonly page?: number
  readonly sortBy?: 'order' | 'addTime' | 'title'
  readonly sortOrder?: 'asc' | 'desc'
}

/** A page of a list of articles. */
export type ArticlePage = InferOutput<typeof pageSchema>
const pageSchema = pipe(
  dataList(unknown()),
  transform(({ records, page, totalCount }) => {
    const last = records.at(-1)
    return {
      articles: parse(readableOnes(articleSchema), records),
      isHaveNext: page?.isHaveNext ?? false,
      totalCount: totalCount ?? 0,
      /** Of the last one that the server sent, readable or not: the next page follows it. */
      lastId: isJsonObject(last) ? String(last.id) : undefined,
    }
  }),
)

/** So long a further page waits for a quiet moment. */
const patienceMs = 300

interface Dictionary {
  readonly pronunciationMode: string
}

/** The voice in which the learner hears words. The server picks the sound of an article by it. */
export const getVoice = ({ pronunciationMode }: Dictionary) => ({
  language: 'en-US',
  gender: pronunciationMode === 'male' ? 'male' : 'female',
})

/** Compares two times as the server writes them. */
export const latestFirst = (one: string, other: string) => (one < other ? 1 : one > other ? -1 : 0)

/** The learner's articles at the server. What it says of them also reaches the `ArticleStore`. */
export class ArticleRepository {
  static make = ({ get }: Services) => new ArticleRepository(get(HttpManager), get(ArticleStore), get(DictMode))

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly store: Pick<ArticleStore, 'get' | 'merge' | 'questions'>,
    private readonly dictionary: Dictionary,
  ) {}

  async getStudyArticleById(id: string, { showError = true } = {}): Answer<Article> {
    const options = { params: { id, ...getVoice(this.dictionary) }, showError }
    const ask = () => this.http.ask('/v4/learn/article/info', articleSchema, options)
    // One that nobody knows yet can't have been changed, and somebody waits for it.
    const answer = await (this.store.get(id) ? this.store.questions.ask(ask) : ask())
    if (answer.ok) this.store.merge([answer.value])
    return answer
  }

  /** Tells nobody of a failure: the list has a place for that. */
  async getArticles({ keyword, source = 'all', ...query }: ArticleQuery): Answer<ArticlePage> {
    const params = { ...query, ...(keyword && { keyword }), source }
    const answer = await this.store.questions.ask(async () => {
      const answer = await this.http.ask('/v4/learn/article/list', pageSchema, { params, showError: false })
      // A further page comes while the learner scrolls. To read it and to show it is too much for one frame.
      if (answer.ok && query.lastListId !== undefined) await quietMoment(patienceMs)
      return answer
    })
    if (!answer.ok) return answer
    this.store.merge(answer.value.articles)
    // The server lists first what a search is about.
    if (query.sortBy || (keyword && source === 'all')) return answer
    const articles = answer.value.articles.toSorted((one, other) =>
      source === 'all'
        ? latestFirst(one.addTime, other.addTime)
        : other.order - one.order || latestFirst(one.updateTime, other.updateTime),
    )
    return { ok: true, value: { ...answer.value, articles } }
  }

  /** Has an article made anew, of another text if one is given. */
  rebuildArticle(id: string, change: { content?: string; vocabularyLevel?: string; isForce?: boolean } = {}) {
    const { isForce, ...others } = change
    const json = { id, ...others, ...(isForce && { force: 'true' }) }
    return this.http.ask('/v3/learn/article/retry', unknown(), { method: 'POST', json })
  }

  removeStudyArticle(id: string) {
    const path = `/v3/learn/article/delete?id=${encodeURIComponent(id)}`
    return this.http.ask(path, unknown(), { method: 'POST', form: {} })
  }

  updateArticleTitle(id: string, title: string) {
    return this.http.ask('/v1/learn/article/title/update', unknown(), { method: 'POST', json: { id, title } })
  }

  /** @param sessionId names this time of playing, which counts once however often it is reported. */
  reportArticlePlayComplete(id: string, sessionId: string) {
    const options = { method: 'POST', json: { id, sessionId }, showError: false } as const
    return this.http.ask('/v4/learn/article/play/complete', record({ playCount: amount }), options)
  }

  /** How many articles the learner has. */
  getArticleStatInfo() {
    return this.http.ask('/v1/learn/article/stat', record({ total: amount }))
  }

  /** How far the learner is on the way to the goal. Who can't be told keeps the last answer. */
  getStudyProgress() {
    return this.http.ask('/v1/learn/user/progress', studyProgressSchema, { showError: false })
  }
}
