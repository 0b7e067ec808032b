import type { Services } from '#/base/Services'
import { ProfileSlice } from '#/model/profile/ProfileSlice'
import { ProfileStore } from '#/model/profile/ProfileStore'

interface State {
  /** At the API, which counts the study time. */
  readonly id: string | undefined
  /** At the hosted backend, whose records bear it. A new account may get it a moment after the other. */
  readonly supabaseUserId: string | undefined
}

/**
 * Who uses the app: the two servers know the same learner by an id each. Listeners hear only that somebody else has come,
 * which includes the device's own account at the first start, and not what else becomes of the account.
 */
export class Learner extends ProfileSlice<State> {
  static make = ({ get }: Services) => new Learner(get(ProfileStore))

  constructor(profile: ProfileStore) {
    super(profile, ({ user }) => ({ id: user?.id || undefined, supabaseUserId: user?.supabaseUserId || undefined }))
  }
}
