import { unknown } from 'valibot'
import type { Services } from '#/base/Services'
import { HttpManager } from '#/data/http/HttpManager'
import { shareSchema } from './ShareModel'

interface ShareSettings {
  /** Days; 0 means never. */
  readonly expired: number
  readonly isForward: boolean
  readonly password?: string
}

/** How the learner's articles are shared with others. */
export class ArticleShares {
  static make = ({ get }: Services) => new ArticleShares(get(HttpManager))

  constructor(private readonly http: Pick<HttpManager, 'ask'>) {}

  createStudyArticleShare = (learnId: string) =>
    this.http.ask('/v1/learn/share/create', shareSchema, { method: 'POST', form: { learnId } })

  /** The code 403 tells that a password is missing or wrong. */
  getStudyArticleShareInfo(id: string, password?: string) {
    const json = { id, ...(password && { password }) }
    return this.http.ask('/v1/learn/share/info', shareSchema, { method: 'POST', json, showError: false })
  }

  updateStudyArticleShare(id: string, { password, ...settings }: ShareSettings) {
    const json = { id, ...settings, ...(password && { password }) }
    return this.http.ask('/v1/learn/share/update', unknown(), { method: 'POST', json })
  }

  deleteStudyArticleShare = (id: string) =>
    this.http.ask(`/v1/learn/share/delete?id=${encodeURIComponent(id)}`, unknown())
}
