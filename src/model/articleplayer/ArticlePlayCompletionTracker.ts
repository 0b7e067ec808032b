import type { Clock } from '#/base/Clock'
import type { ArticleRepository } from '#/model/articles/ArticleRepository'
import type { ArticleStore } from '#/model/articles/ArticleStore'

/** Who begins later has begun somewhere in the middle. */
const startThresholdMs = 2000
/** The page has enough to do at the very end; yet the learner may leave soon. */
const reportPauseMs = 300
/** The new count waits until the text has scrolled back to its beginning, or the next article has begun. */
const countPauseMs = 2000

interface PlaySession {
  readonly articleId: string
  /** Names this time of playing; absent when it can't count. */
  readonly sessionId?: string
  isReported: boolean
}

/** Tells the server of an article that was heard from its beginning to its end. */
export class ArticlePlayCompletionTracker {
  #session: PlaySession | undefined

  constructor(
    private readonly repository: Pick<ArticleRepository, 'reportArticlePlayComplete'>,
    private readonly store: Pick<ArticleStore, 'get' | 'merge'>,
    private readonly clock: Pick<Clock, 'wait'>,
  ) {}

  /** The article begins to sound, or goes on. */
  handlePlayRequested(articleId: string, positionMs: number, isAgain: boolean) {
    if (this.#session?.articleId !== articleId) this.#session = undefined
    const isOpen = this.#session && !this.#session.isReported
    if (!isAgain && (isOpen || positionMs > startThresholdMs)) return
    this.#session = { articleId, sessionId: crypto.randomUUID().replaceAll('-', ''), isReported: false }
  }

  /** The learner went to another place: what was left out wasn't heard. */
  handleSeekRequested(articleId: string) {
    if (this.#session?.articleId === articleId && !this.#session.isReported)
      this.#session = { articleId, isReported: false }
  }

  async reportCompleted(articleId: string): Promise<void> {
    const session = this.#session
    if (session?.articleId !== articleId || session.isReported) return
    if (!session.sessionId) {
      this.#session = undefined // the next time may be a whole one
      return
    }
    session.isReported = true
    const untilCounted = this.clock.wait(countPauseMs)
    await this.clock.wait(reportPauseMs)
    const answer = await this.repository.reportArticlePlayComplete(articleId, session.sessionId)
    await untilCounted
    const article = this.store.get(articleId)
    if (!answer.ok) session.isReported = false
    else if (article) this.store.merge([{ ...article, playCount: answer.value.playCount }])
  }
}
