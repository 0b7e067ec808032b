import { fromBase64 } from '#/base/encoding'
import { type JsonObject, readObjects, readRequired, readText } from '#/base/json'

/** A learner's account. The one without a user name is the device's own, in use until somebody signs in. */
export interface User {
  readonly id: string
  readonly username: string
  readonly avatarUrl: string | null
  readonly email: string | null
  readonly vocabularyLevel: string | null
  readonly learningGoal: string | null
  readonly uuid: string | null
  readonly passkeys: readonly PasskeyItem[] | null
  /** The session of the hosted backend: its JSON text in Base64. */
  readonly supabaseToken: string | null
  readonly supabaseUserId: string | null
  /** The ways to sign in to this account, with commas between. */
  readonly loginType: string | null
}

export const User = {
  fromJson: (json: JsonObject): User => ({
    id: readText(json, 'id') ?? '',
    username: readText(json, 'username') ?? '',
    avatarUrl: readText(json, 'avatarUrl'),
    email: readText(json, 'email'),
    vocabularyLevel: readText(json, 'vocabularyLevel'),
    learningGoal: readText(json, 'learningGoal'),
    uuid: readText(json, 'uuid'),
    passkeys: readObjects(json, 'passkeys')?.map(PasskeyItem.fromJson) ?? null,
    supabaseToken: readText(json, 'supabaseToken'),
    supabaseUserId: readText(json, 'supabaseUserId'),
    loginType: readText(json, 'loginType'),
  }),

  /** The session of the hosted backend as JSON text; empty when there is none or when it is damaged. */
  getSupabaseSessionJsonStr({ supabaseToken }: User): string {
    try {
      return new TextDecoder('utf-8', { fatal: true }).decode(fromBase64(supabaseToken ?? ''))
    } catch {
      return ''
    }
  },

  getDisplayName: ({ email, username }: User): string => email || username,

  isSupportPasswordLogin: ({ loginType }: User): boolean => loginType?.split(',').includes('password') ?? false,
}

/** A passkey that opens the account. */
export interface PasskeyItem {
  readonly id: string
  readonly keyname: string
  readonly displayName: string | null
  readonly createTime: string
  readonly lastUserTime: string
}

export const PasskeyItem = {
  fromJson: (json: JsonObject): PasskeyItem => ({
    id: readRequired(readText, json, 'id'),
    keyname: readRequired(readText, json, 'keyname'),
    displayName: readText(json, 'displayName'),
    createTime: readRequired(readText, json, 'createTime'),
    lastUserTime: readRequired(readText, json, 'lastUserTime'),
  }),

  getDisplayName: ({ displayName, keyname, id }: PasskeyItem): string => displayName || keyname || id,
}
