import type { Services } from '#/base/Services'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Preferences } from '#/platform/Preferences'

/** Whether the learner has read how a test goes. */
export class WordAssessmentIntroStore {
  static make = ({ get }: Services) => new WordAssessmentIntroStore(get(Preferences), get(ProfileStore))

  constructor(
    private readonly preferences: Pick<Preferences, 'getBoolean' | 'setJson'>,
    private readonly profile: { readonly state: { readonly user: { readonly supabaseUserId: string | null } | null } },
  ) {}

  get shouldShow(): boolean {
    return this.#key === undefined || !this.preferences.getBoolean(this.#key)
  }

  markSeen() {
    if (this.#key) this.preferences.setJson(this.#key, true)
  }

  get #key(): string | undefined {
    const userId = this.profile.state.user?.supabaseUserId
    return userId ? `word_assessment_intro_v1_seen_${userId}` : undefined
  }
}
