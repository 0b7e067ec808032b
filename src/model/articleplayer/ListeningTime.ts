import { PlayerStudyTime } from '#/model/studytime/PlayerStudyTime'

/** The study time of articles that are heard away from their page. */
export class ListeningTime extends PlayerStudyTime {
  #articleId: string | undefined

  /** The article that is heard now; nothing while none is, or while its page counts. */
  follow(articleId: string | undefined) {
    if (!articleId) return this.end()
    if (this.isTaken || (this.isRunning && this.#articleId === articleId)) return
    this.#articleId = articleId
    this.start('article_read', articleId, 'article')
  }
}
