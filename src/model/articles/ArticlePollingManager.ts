import { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { Device } from '#/platform/Device'
import { Article } from './Article'
import { ArticleRepository } from './ArticleRepository'
import { ArticleStore } from './ArticleStore'

interface App {
  readonly store: Pick<ArticleStore, 'state' | 'subscribe' | 'merge'>
  readonly repository: Pick<ArticleRepository, 'getStudyArticleById'>
  readonly clock: Pick<Clock, 'every'>
  readonly device: Pick<Device, 'onState' | 'state'>
}

const intervalMs = 5000

/** Asks the server for every article that it is still making, until it is done. */
export class ArticlePollingManager {
  static make = ({ get }: Services) =>
    new ArticlePollingManager({
      store: get(ArticleStore),
      repository: get(ArticleRepository),
      clock: get(Clock),
      device: get(Device),
    })

  #stop: Off | undefined
  #isAsking = false

  constructor(private readonly app: App) {
    app.store.subscribe(() => this.#follow())
    app.device.onState((state) => state === 'resumed' && this.#stop && void this.#ask())
    this.#follow()
  }

  get #unfinished(): readonly Article[] {
    return [...this.app.store.state.articles.values()].filter(Article.isMadeByServer)
  }

  #follow() {
    const isNeeded = this.#unfinished.length > 0
    if (isNeeded) this.#stop ??= this.app.clock.every(intervalMs, () => void this.#ask())
    else if (this.#stop) {
      log('ArticlePollingManager: polling stopped')
      this.#stop()
      this.#stop = undefined
    }
  }

  /** One after the other, and silently: nobody has asked for it. */
  async #ask() {
    const { device, repository, store } = this.app
    if (this.#isAsking || device.state !== 'resumed') return // who is away doesn't look, and is told on coming back
    this.#isAsking = true
    const unfinished = this.#unfinished
    log(`ArticlePollingManager: polling started for ${unfinished.length} articles`)
    for (const article of unfinished) {
      const answer = await repository.getStudyArticleById(article.id, { showError: false })
      if (answer.ok) log(`ArticlePollingManager: updated article ${answer.value.title}, status: ${answer.value.status}`)
      else if (answer.error.kind === 'refused') store.merge([{ ...article, status: 'DELETED' }]) // unknown there
    }
    this.#isAsking = false
  }
}
