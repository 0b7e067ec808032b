import { boolean, fallback, type InferOutput, number, string } from 'valibot'
import { maybe, record } from '#/base/schema'

/** Somebody to chat with, as the learner has set it up. */
export type ChatUser = InferOutput<typeof chatUserSchema>
export const chatUserSchema = record({
  userId: string(),
  /** "AGENT" for everybody who is no human. */
  userType: fallback(string(), 'USER'),
  username: fallback(string(), ''),
  userAvatarUrl: maybe(string()),
  /** The learner's own name for the other one. */
  remarkName: maybe(string()),
  isBlock: fallback(boolean(), false),
  isSticky: fallback(boolean(), false),
  isArchived: fallback(boolean(), false),
})

export const ChatUser = {
  getDisplayName: ({ remarkName, username }: ChatUser): string => remarkName?.trim() || username,
}

/** One of the app's partners for conversations. */
export type ChatAgent = InferOutput<typeof chatAgentSchema>
export const chatAgentSchema = record({
  name: fallback(string(), ''),
  /** "COACH" for the one that home invites to. */
  agentType: fallback(string(), ''),
  description: maybe(string()),
  /** The character that the learner gives it. */
  systemPrompt: maybe(string()),
  /** Its id among those who chat. */
  userAgentID: string(),
  /** How its replies sound. */
  parameters: maybe(record({ gender: maybe(string()), rateMultiplier: maybe(number()), replyMode: maybe(string()) })),
  /** The one whom the learner writes to; nothing before the first conversation. */
  dialogue: maybe(chatUserSchema),
})
