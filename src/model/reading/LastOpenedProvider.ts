import { isJsonObject, type JsonObject } from '#/base/json'
import type { Services } from '#/base/Services'
import { LearnerPreferences } from '#/model/session/LearnerPreferences'
import type { Preferences } from '#/platform/Preferences'

const positionsKey = 'LastOpenedItems'
const articlesKey = 'LastOpenedArticles'

/** Where the learner stopped in what has an order: a sentence book, an album. Its keys are the callers' choice. */
export class LastOpenedProvider {
  static make = ({ get }: Services) => new LastOpenedProvider(get(LearnerPreferences))

  constructor(private readonly preferences: Pick<Preferences, 'getJson' | 'setJson'>) {}

  /** 0 for what was never opened. */
  getPosition(key: string): number {
    const item = this.#read(positionsKey)[key]
    return isJsonObject(item) && typeof item.position === 'number' ? item.position : 0
  }

  savePosition(key: string, position: number) {
    if (position >= 0) this.#save(positionsKey, key, { position })
  }

  getLastArticleId(key: string): string | undefined {
    const id = this.#read(articlesKey)[key]
    return typeof id === 'string' ? id : undefined
  }

  saveLastArticleId(key: string, articleId: string) {
    this.#save(articlesKey, key, articleId)
  }

  /** Read anew each time, so that nothing that another tab has kept is lost. */
  #read(name: string): JsonObject {
    const stored = this.preferences.getJson(name)
    return isJsonObject(stored) ? stored : {}
  }

  #save(name: string, key: string, value: unknown) {
    this.preferences.setJson(name, { ...this.#read(name), [key]: value })
  }
}
