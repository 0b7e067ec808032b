import { string } from 'valibot'
import type { Clock } from '#/base/Clock'
import { list, read } from '#/base/schema'
import type { ProfileStore } from '#/model/profile/ProfileStore'
import type { Preferences } from '#/platform/Preferences'
import type { StoreReview } from '#/platform/StoreReview'
import type { SensorsAnalyticsService } from './SensorsAnalyticsService'

/** The success after which the learner is asked. */
export type AppRatingTrigger = 'first_article_completed' | 'streak_3_days' | 'streak_7_days' | 'articles_completed_10'

export type AppRatingPromptAction = 'rate_now' | 'not_now'

const dayMs = 24 * 60 * 60 * 1000
const knownForMs = 3 * dayMs
const restMs = 180 * dayMs
const mostPrompts = 3

const streakTriggers: Readonly<Record<number, AppRatingTrigger>> = { 3: 'streak_3_days', 7: 'streak_7_days' }
const articleTriggers: Readonly<Record<number, AppRatingTrigger>> = {
  1: 'first_article_completed',
  10: 'articles_completed_10',
}

interface Surroundings {
  readonly preferences: Pick<Preferences, 'getBoolean' | 'getNumber' | 'getJson' | 'setJson'>
  readonly review: StoreReview
  readonly analytics: Pick<SensorsAnalyticsService, 'track'>
  readonly profile: Pick<ProfileStore, 'state'>
  readonly clock: Pick<Clock, 'now'>
  /** Shows the question. Nothing comes back when the learner put it away. */
  readonly ask: () => Promise<AppRatingPromptAction | undefined>
}

/**
 * Asks learners for a rating at a good moment: after a success, when they have known the app for three days and nothing went
 * wrong since it was started; at most three times, with half a year between. Each learner of the device has a count of
 * their own.
 */
export class AppRatingPromptService {
  #hadError = false
  #isPrompting = false

  constructor(private readonly app: Surroundings) {}

  init() {
    this.#ensureFirstSeen()
  }

  markSessionHadError() {
    this.#hadError = true
  }

  async recordArticleCompleted(articleId: string): Promise<void> {
    if (articleId === '') return
    this.#ensureFirstSeen()
    const key = this.#key('completed_article_ids')
    const stored = read(list(string()), this.app.preferences.getJson(key))
    const articles = stored.ok ? stored.value : []
    if (articles.includes(articleId)) return
    this.app.preferences.setJson(key, [...articles, articleId])
    await this.#maybePrompt(articleTriggers[articles.length + 1])
  }

  /** @param days how many days in a row have reached their goal. */
  async recordStudyStreak(days: number): Promise<void> {
    await this.#maybePrompt(streakTriggers[days])
  }

  /** Asks at once, whatever was asked before, and counts nothing. */
  async showForDebug(): Promise<AppRatingPromptAction | undefined> {
    const action = await this.app.ask()
    if (action === 'rate_now') this.app.review.openStoreListing()
    return action
  }

  async #maybePrompt(trigger: AppRatingTrigger | undefined): Promise<void> {
    if (!trigger || this.#isPrompting || this.#hadError) return
    const { preferences, review, analytics, clock } = this.app
    const now = clock.now()
    const isDone = ['dont_ask_again', 'completed_flow'].some((name) => preferences.getBoolean(this.#key(name)))
    if (isDone || now - this.#ensureFirstSeen() < knownForMs) return
    const count = preferences.getNumber(this.#key('prompt_count')) ?? 0
    const last = preferences.getNumber(this.#key('last_prompt_at_ms')) ?? -Infinity
    if (count >= mostPrompts || now - last < restMs || !review.isAvailable()) return

    this.#isPrompting = true
    try {
      preferences.setJson(this.#key('last_prompt_at_ms'), now)
      preferences.setJson(this.#key('prompt_count'), count + 1)
      analytics.track('rating_prompt_shown', { which_trigger: trigger })
      const action = (await this.app.ask()) ?? 'not_now'
      analytics.track('rating_prompt_tapped', { which_trigger: trigger, action })
      if (action === 'rate_now') review.openStoreListing()
    } finally {
      this.#isPrompting = false
    }
  }

  #ensureFirstSeen(): number {
    const key = this.#key('first_seen_at_ms')
    const known = this.app.preferences.getNumber(key)
    if (known !== undefined) return known
    const now = this.app.clock.now()
    this.app.preferences.setJson(key, now)
    return now
  }

  #key(name: string): string {
    return `app_rating_prompt_${this.app.profile.state.user?.id.trim() || 'anonymous'}_${name}`
  }
}
