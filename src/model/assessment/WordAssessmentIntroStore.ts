import type { Services } from '#/base/Services'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { Preferences } from '#/platform/Preferences'

/** Whether the learner has read how a test goes. */
export class WordAssessmentIntroStore {
  static make = ({ get }: Services) => new WordAssessmentIntroStore(get(Preferences), get(SupabaseService).learner)

  constructor(
    private readonly preferences: Pick<Preferences, 'getBoolean' | 'setJson'>,
    private readonly learner: { readonly userId: string | undefined },
  ) {}

  get shouldShow(): boolean {
    return this.#key === undefined || !this.preferences.getBoolean(this.#key)
  }

  markSeen() {
    if (this.#key) this.preferences.setJson(this.#key, true)
  }

  get #key(): string | undefined {
    const { userId } = this.learner
    return userId ? `word_assessment_intro_v1_seen_${userId}` : undefined
  }
}
