import { Store } from '#/base/Store'
import type { Profile } from './Profile'
import type { ProfileStore } from './ProfileStore'

/** A part of the profile as a state holder of its own: it tells its listeners only of changes that concern them. */
export abstract class ProfileSlice<State extends object> extends Store<State> {
  constructor(
    protected readonly profile: Pick<ProfileStore, 'state' | 'subscribe' | 'change'>,
    pick: (profile: Profile) => State,
  ) {
    super(pick(profile.state))
    profile.subscribe(() => this.update(pick(profile.state)))
  }
}
