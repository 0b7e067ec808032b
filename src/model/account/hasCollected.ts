import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { UserSentenceBookSentence } from '#/data/synced/models/UserSentenceBookSentence'

/** Whether this phone has words or sentences that a learner collects. */
export async function hasCollected({ get }: Services, supabaseUserId: string): Promise<boolean> {
  const { syncedDB } = get(Databases).tables
  const query = { where: { userId: supabaseUserId }, limit: 1 }
  const found = await Promise.all(
    [UserGlossaryBookWord, UserSentenceBookSentence].map(({ name }) => syncedDB.read(name, query)),
  )
  return found.some((records) => records.length > 0)
}
