import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { Preferences } from '#/platform/Preferences'
import { ProfileSlice } from './ProfileSlice'
import { ProfileStore } from './ProfileStore'
import type { User } from './User'

interface State {
  /** At the API, which counts the study time. */
  readonly id: string | undefined
  /** At the hosted backend, whose records bear it. A new account may get it a moment after the other. */
  readonly supabaseUserId: string | undefined
  /** Marks on this phone what belongs to the learner. Empty for the first one. */
  readonly owner: string
}

const firstKey = 'first_learner'

/** The first learner's account is gone for good. Nobody takes the place: what that one did was for nobody else. */
export function forgetFirstLearner(preferences: Pick<Preferences, 'get' | 'set'>, id: string | undefined) {
  if (id && preferences.get(firstKey) === id) preferences.set(firstKey, '')
}

/** What was done on a phone before anybody signed in goes to the first who does. All others begin with nothing. */
function ownerOf(user: User | null, preferences: Pick<Preferences, 'get' | 'set'>): string {
  if (user?.username && preferences.get(firstKey) === undefined) preferences.set(firstKey, user.id)
  const first = preferences.get(firstKey) ?? user?.id
  return first === user?.id ? '' : user?.id || 'nobody'
}

/**
 * Who uses the app: the two servers know the same learner by an id each. Listeners hear only that somebody else has come,
 * which includes the device's own account at the first start, and not what else becomes of the account.
 */
export class Learner extends ProfileSlice<State> {
  static make = ({ get }: Services) => new Learner(get(ProfileStore), get(Preferences))

  constructor(profile: ProfileStore, preferences: Pick<Preferences, 'get' | 'set'>) {
    super(profile, ({ user }) => ({
      id: user?.id || undefined,
      supabaseUserId: user?.supabaseUserId || undefined,
      owner: ownerOf(user, preferences),
    }))
  }
}

type Followed = Pick<Learner, 'state' | 'subscribe'>

function onNew<Key extends keyof State>(key: Key, learner: Followed, listener: (before: State[Key]) => void): Off {
  let now = learner.state[key]
  return learner.subscribe(() => {
    const before = now
    now = learner.state[key]
    if (now !== before) listener(before)
  })
}

/**
 * Tells when the API answers somebody else. What came from there stays when the hosted backend gets to know the learner a
 * moment after the API: an article may be playing already.
 */
export const onNewAccount = (learner: Followed, listener: () => void) => onNew('id', learner, listener)

/** Tells the same, except of a new device's first account: that one goes on with what is shown already. */
export const onOtherAccount = (learner: Followed, listener: () => void) =>
  onNew('id', learner, (before) => before !== undefined && listener())

/** Tells when what lies on this phone is another learner's from now on. */
export const onNewOwner = (learner: Followed, listener: (before: string) => void) => onNew('owner', learner, listener)
