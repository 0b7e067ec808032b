import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import { Learner } from '#/model/session/Learner'
import { Preferences } from '#/platform/Preferences'

/**
 * Prepares to delete what the present learner has on this phone. The answer does it, once somebody else uses the app and
 * nothing of it is written any more.
 */
export function forgetLearner({ get }: Services): () => Promise<void> {
  const { id, supabaseUserId, owner } = get(Learner).state
  const ids = [id, supabaseUserId].filter((id) => id !== undefined)
  return async () => {
    const preferences = get(Preferences)
    // Those of the first learner bear no mark. Nobody else can read them.
    for (const key of preferences.keys()) if (ids.some((id) => key.includes(id))) preferences.remove(key)
    await get(Databases).tables.forgetLearner(ids, owner)
  }
}
