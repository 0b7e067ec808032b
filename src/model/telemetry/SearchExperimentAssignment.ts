/*
 * Settles which variant of the search experiment applies, keeps it in the preferences and reports
 * it once to analytics. A stored variant spares the request; without one the server is asked, and
 * a failed request ends in "control". That fallback is stored like a real decision, so the next
 * run finds it in the cache and doesn't ask again. The variant can be read at any time, even
 * before the assignment has finished.
 */
import { type InferOutput, literal, optional, string, unknown } from 'valibot'
import type { Services } from '#/base/Services'
import { maybe, read, record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Preferences } from '#/platform/Preferences'
import { SensorsAnalyticsService } from './SensorsAnalyticsService'

export const searchExperimentId = 'exp-0412-search-ux'
const cacheKey = 'search_experiment_assignment_v1'
const patienceMs = 1200

/** With "variant_a", a search that finds nothing offers what to do next. */
export type SearchExperimentVariant = 'control' | 'variant_a'

/**
 * The literal makes a stored entry of another experiment fail to read, so it counts as no cache.
 */
const assignmentSchema = record({ exp_id: literal(searchExperimentId), variant: maybe(string()) })
/**
 * The other facts are accepted with any type, so an odd value in one of them doesn't spoil the
 * whole answer.
 */
const answerSchema = record({
  exp_id: literal(searchExperimentId),
  variant: optional(unknown()),
  split_percent: optional(unknown()),
  assignment_key_type: optional(unknown()),
  assigned_at: optional(unknown()),
})

const toVariant = (value: unknown): SearchExperimentVariant => (value === 'variant_a' ? 'variant_a' : 'control')

/** Which variant of the word search this device has. The server decides once; then it stays. */
export class SearchExperimentAssignment {
  static make = ({ get }: Services) =>
    new SearchExperimentAssignment(get(HttpManager), get(Preferences), get(ProfileStore), get(SensorsAnalyticsService))

  #isReported = false
  #variant: SearchExperimentVariant | undefined

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson'>,
    private readonly profile: Pick<ProfileStore, 'state'>,
    private readonly analytics: Pick<SensorsAnalyticsService, 'track'>,
  ) {}

  /** Decides and reports, once in each run of the app. */
  async ensureAssigned(): Promise<void> {
    if (this.#isReported) return
    // Set before the first await: a second call during the request returns at once, without
    // waiting for the variant. It stays set after a failure too, so there is no second try in this
    // run.
    this.#isReported = true
    const cached = this.#cachedVariant
    const answer = cached ? undefined : await this.#fetch()
    // `more` keeps the server's other facts for the event, such as split_percent 50. From the
    // cache or after a failure it is empty.
    const { variant: assigned, ...more } = answer ?? { variant: cached }
    // An answer without a known variant becomes "control" here, yet its source is still reported
    // as "backend".
    const variant = toVariant(assigned)
    this.preferences.setJson(cacheKey, { exp_id: searchExperimentId, variant })
    this.#variant = variant
    this.analytics.track('experiment_assigned', {
      exp_id: searchExperimentId,
      variant,
      user_id: this.#userId,
      assignment_source: cached ? 'cache' : answer ? 'backend' : 'fallback_control',
      ...more,
    })
  }

  get currentOrCachedVariantOrControl(): SearchExperimentVariant {
    return this.#variant ?? this.#cachedVariant ?? 'control'
  }

  get #cachedVariant(): SearchExperimentVariant | undefined {
    const cache = read(assignmentSchema, this.preferences.getJson(cacheKey))
    return cache.ok ? toVariant(cache.value.variant) : undefined
  }

  get #userId(): string {
    const { user, latestLoggedInUsername, latestLoggedInEmail } = this.profile.state
    // An empty id counts as none; then the latest username goes before the latest email.
    return user?.id || (latestLoggedInUsername ?? latestLoggedInEmail ?? 'anonymous-device')
  }

  async #fetch(): Promise<Partial<InferOutput<typeof answerSchema>> | undefined> {
    const answer = await this.http.ask('/v1/app/search-experiment/assignment', answerSchema, {
      params: { exp_id: searchExperimentId },
      timeouts: { connectMs: patienceMs, receiveMs: patienceMs },
      showError: false,
      expectWrappedResponse: false,
    })
    if (!answer.ok) return undefined
    const { exp_id: _, ...facts } = answer.value
    // Facts that the server left out get no key, so they don't show up in the event.
    return Object.fromEntries(Object.entries(facts).filter(([, value]) => value !== undefined))
  }
}
