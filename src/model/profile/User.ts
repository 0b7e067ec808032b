import { type InferOutput, nullish, optional, string } from 'valibot'
import { fromBase64 } from '#/base/encoding'
import { list, maybe, readableOnes, record } from '#/base/schema'

/** A passkey that opens the account. */
export type PasskeyItem = InferOutput<typeof passkeySchema>
export const passkeySchema = record({
  id: string(),
  keyname: nullish(string(), ''),
  displayName: maybe(string()),
  createTime: nullish(string(), ''),
  /** Empty until it has opened the account. */
  lastUserTime: nullish(string(), ''),
})

/** A learner's account. The one without a user name is the device's own, in use until somebody signs in. */
export type User = InferOutput<typeof userSchema>
export const userSchema = record({
  id: nullish(string(), ''),
  username: nullish(string(), ''),
  avatarUrl: maybe(string()),
  email: maybe(string()),
  vocabularyLevel: maybe(string()),
  learningGoal: maybe(string()),
  uuid: maybe(string()),
  passkeys: maybe(readableOnes(passkeySchema)),
  /** The session of the hosted backend: its JSON text in Base64. */
  supabaseToken: maybe(string()),
  supabaseUserId: maybe(string()),
  /** The ways to sign in to this account, with commas between. */
  loginType: maybe(string()),
  /** The ids of accounts that have become this one. */
  formerIds: optional(list(string())),
})

export const User = {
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

export const PasskeyItem = {
  getDisplayName: ({ displayName, keyname, id }: PasskeyItem): string => displayName || keyname || id,
}
