/*
 * Gives a learner their invitation code, the link that carries it, the number of guests so far and
 * the texts to send in the preferred language.
 */
import { Hono } from 'hono'
import { answer, type Env, needsAccount } from '../answers'
import { invitationTexts } from '../seed/invitationTexts'
import { appOriginOf } from '../share/shareOf'

/** How a learner invites others, and how many have come. */
export const invitations = new Hono<Env>().get('/v1/user/invitation', needsAccount, async (c) => {
  const { account, invitations } = c.var
  // Fetched first, because both the code and the link need it.
  const referralCode = await invitations.codeOf(account)
  return answer(c, {
    referralCode,
    referralLink: `${appOriginOf(c)}/?ref=${referralCode}`,
    referrals: await invitations.countGuests(account),
    vipReferrals: 0, // nobody pays here
    statInfoUrl: null,
    textPairs: invitationTexts(c.req.header('accept-language')),
  })
})
