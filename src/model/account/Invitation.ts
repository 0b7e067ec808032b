import { type InferOutput, nullish, string } from 'valibot'
import { list, maybe, record, wholeNumber } from '#/base/schema'

const text = nullish(string(), '')

/** How a learner invites others, and how many have come. */
export type Invitation = InferOutput<typeof invitationSchema>
export const invitationSchema = record({
  referralCode: text,
  referralLink: text,
  referrals: nullish(wholeNumber, 0),
  vipReferrals: nullish(wholeNumber, 0),
  /** A web page that tells more. */
  statInfoUrl: maybe(string()),
  /** Sentences for the card that invites. */
  textPairs: nullish(list(record({ text, translated: text })), []),
})
