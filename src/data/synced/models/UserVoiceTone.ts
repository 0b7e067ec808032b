import { string } from 'valibot'
import { maybe } from '#/base/schema'
import { newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** A voice that a learner has cloned. */
export type UserVoiceTone = RecordOf<typeof UserVoiceTone>
export const UserVoiceTone = new SyncedModel(
  'UserVoiceTone',
  'user_voice_tones',
  {
    id: newId,
    userId: string(),
    key: string(),
    displayName: string(),
    gender: maybe(string()),
    /** The sample that the voice was made from. */
    audioUrl: string(),
    createdAt: newTime,
    updatedAt: newTime,
  },
  { indexes: ['userId'] },
)
