/*
 * Lets a learner set up the coach, page through what was said and delete it. The coach is a single
 * partner with the id coachId; its settings live in dialogues, where both the full save and the
 * small setters write through changePartner. The setters differ in their schema and in the field
 * they pick, and share one path through change. Reading messages goes to dialogues, while deleting
 * goes through c.var.coach. All three path prefixes run needsAccount first, because the handlers
 * take the account from c.var without a check.
 */
import { type Context, Hono } from 'hono'
import { boolean, fallback, type GenericSchema, type InferOutput, picklist, string } from 'valibot'
import { list, maybe, record } from '#/base/schema'
import { type ChatAgent, type ChatUser, chatAgentSchema } from '#/model/chat/ChatAgent'
import type { Account } from '../accounts/Accounts'
import { answer, type Env, needsAccount, prefersChinese, readBody, refuse, unreadable } from '../answers'
import { coachId } from '../coach/Answerer'
import type { Dialogues, Partner } from '../coach/Dialogues'

const pageSize = 20

const other = string()
const remarkSchema = record({ other, remarkName: string() })
const stickySchema = record({ other, isSticky: boolean() })
/**
 * The app sends the word in this spelling. Correcting it here alone would make its block requests
 * unreadable.
 */
const blockSchema = record({ other, duration: picklist(['baned', 'unban']) })
const archiveSchema = record({ other, isArchived: boolean() })
/**
 * If ids doesn't fit a list of strings, it falls back to null and the rest of the body still
 * counts.
 */
const deleteSchema = record({ other, functionId: maybe(string()), ids: fallback(maybe(list(string())), null) })

async function describe(dialogues: Dialogues, account: Account, usualName: string): Promise<ChatAgent> {
  // A partner may have none of its fields set yet, so each one gets a default below. The learner's
  // own name for the coach wins over usualName.
  const partner = await dialogues.partner(account.id, coachId)
  const name = partner.name ?? usualName
  const dialogue: ChatUser = {
    userId: coachId,
    userType: 'AGENT',
    username: name,
    userAvatarUrl: null,
    remarkName: partner.remarkName ?? null,
    isBlock: partner.isBlock ?? false,
    isSticky: partner.isSticky ?? false,
    isArchived: partner.isArchived ?? false,
  }
  // The dialogue stays null until the partner has one, although its description has been put
  // together already.
  return {
    name,
    agentType: 'COACH',
    description: null,
    systemPrompt: partner.systemPrompt ?? null,
    userAgentID: coachId,
    parameters: partner.parameters ?? null,
    dialogue: partner.hasDialogue ? dialogue : null,
  }
}

/** What a learner chooses for a partner. */
async function change<Schema extends GenericSchema<unknown, { readonly other: string }>>(
  c: Context<Env>,
  schema: Schema,
  toChange: (wanted: InferOutput<Schema>) => Partner,
) {
  const wanted = await readBody(c, schema)
  if (!wanted) return unreadable(c)
  // The id in other selects the partner. Just the fields that toChange picks are passed on as the
  // change.
  await c.var.dialogues.changePartner(c.var.account.id, wanted.other, toChange(wanted))
  return answer(c)
}

/** The coach as the learner has set it up, and what was said. What is said now goes over the socket. */
export const coach = new Hono<Env>()
  .use('/v1/im/*', needsAccount)
  .use('/v2/im/*', needsAccount)
  .use('/im/*', needsAccount)
  .get('/v1/im/agent/list', async (c) => {
    const name = prefersChinese(c) ? '口语教练' : 'Speaking coach'
    return answer(c, { records: [await describe(c.var.dialogues, c.var.account, name)], page: { isHaveNext: false } })
  })
  .post('/v1/im/user/agent/save', async (c) => {
    const { account, dialogues } = c.var
    const agent = await readBody(c, chatAgentSchema)
    if (!agent || agent.userAgentID !== coachId) return refuse(c, 400, 'There is no such agent.')
    const { name, systemPrompt, parameters } = agent
    await dialogues.changePartner(account.id, coachId, { name, systemPrompt, parameters })
    // Meeting comes after the settings are stored and before they are described, so the answer
    // reflects whatever it changed.
    await c.var.coach.meet(account)
    return answer(c, await describe(dialogues, account, name))
  })
  .get('/v2/im/dialogue/message/list', async (c) => {
    const { other = '', functionId = null, lastListId } = c.req.query()
    const dialogue = { account: c.var.account.id, other, functionId }
    // One message more than a page is asked for: if 21 come back, there is a next page.
    const messages = await c.var.dialogues.lastOf(dialogue, pageSize + 1, lastListId)
    // Of 21 messages the first is cut off and the other 20 are turned round. The extra one has to
    // stand at the front of what lastOf returns, or the wrong one would be lost.
    return answer(c, {
      records: messages.slice(-pageSize).reverse(),
      page: { isHaveNext: messages.length > pageSize },
    })
  })
  .post('/v1/im/message/delete', async (c) => {
    const wanted = await readBody(c, deleteSchema)
    if (!wanted) return unreadable(c)
    const { other, functionId, ids } = wanted
    await c.var.coach.delete({ account: c.var.account.id, other, functionId }, ids)
    return answer(c)
  })
  .post('/im/user/setRemark', (c) => change(c, remarkSchema, ({ remarkName }) => ({ remarkName })))
  .post('/im/setStickyChat', (c) => change(c, stickySchema, ({ isSticky }) => ({ isSticky })))
  .post('/im/archiveDialogue', (c) => change(c, archiveSchema, ({ isArchived }) => ({ isArchived })))
  .post('/im/blockDialogue', (c) => change(c, blockSchema, ({ duration }) => ({ isBlock: duration === 'baned' })))
