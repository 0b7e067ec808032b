import { basename } from 'node:path'
import type { ChatAgent, ChatUser } from '#/model/chat/ChatAgent'
import type { MessageInfo } from '#/model/chat/MessageInfo'
import { Journal } from '../Journal'
import type { Uploads } from '../Uploads'
import { type Memory, nothingYet } from './Memory'

export type StoredMessage = Pick<
  MessageInfo,
  | 'id'
  | 'clientId'
  | 'fromUserId'
  | 'toUserId'
  | 'messageType'
  | 'content'
  | 'sendTimeStr'
  | 'functionId'
  | 'messageStatus'
  | 'streamRequestId'
> & {
  /** A question that nobody has answered yet. */
  readonly isOpen?: boolean
  /** What was understood of a voice message. */
  readonly heard?: string
}

/** The file of a voice message, among the uploads. */
export function recordingOf({ messageType, content }: StoredMessage): string | undefined {
  const { url } = (messageType === 'voice' && content ? content : {}) as { url?: string }
  return url && basename(url)
}

/** What a learner has chosen for a partner, and what that one remembers of the talks. */
export interface Partner
  extends Partial<Pick<ChatUser, 'remarkName' | 'isBlock' | 'isSticky' | 'isArchived'>>,
    Partial<Pick<ChatAgent, 'name' | 'systemPrompt' | 'parameters'>> {
  /** Whether the two have met. */
  readonly hasDialogue?: boolean
  readonly memory?: Memory
}

interface Chats {
  /** By their ids, the oldest first. */
  readonly messages: Map<string, StoredMessage>
  readonly partners: Map<string, Partner>
}

/** One line of the journal. */
type Line = { readonly account: string } & (
  | { readonly message: StoredMessage }
  | { readonly deleted: readonly string[] }
  | { readonly partner: string; readonly change: Partner }
)

/** Which messages belong together: those with the same partner about the same topic. */
export interface Dialogue {
  readonly account: string
  readonly other: string
  readonly functionId: string | null
}

/** What learners and their partners have said to each other. */
export class Dialogues {
  readonly #chats = new Map<string, Chats>()
  readonly #journal: Journal<Line>

  /** @param uploads has the recordings of voice messages, which go with them. */
  constructor(
    file: string,
    private readonly uploads: Pick<Uploads, 'release'>,
  ) {
    this.#journal = new Journal(file)
    for (const line of this.#journal.read()) this.#take(line)
  }

  /** The oldest message first. */
  messagesOf({ account, other, functionId }: Dialogue): StoredMessage[] {
    return [...this.#of(account).messages.values()].filter(
      (message) =>
        (message.fromUserId === other || message.toUserId === other) &&
        (message.functionId || null) === (functionId || null),
    )
  }

  /** Questions to this partner that nobody has answered yet. */
  openQuestions(account: string, other: string): StoredMessage[] {
    return [...this.#of(account).messages.values()].filter(({ isOpen, toUserId }) => isOpen && toUserId === other)
  }

  /** Whether a learner has ever said something. */
  hasSpoken(account: string): boolean {
    return [...this.#of(account).messages.values()].some(({ fromUserId }) => fromUserId === account)
  }

  /** By the id that the app gave it. */
  find(account: string, clientId: string): StoredMessage | undefined {
    for (const message of this.#of(account).messages.values()) if (message.clientId === clientId) return message
    return undefined
  }

  /** Adds a message, or puts it in the place of the one with the same id. */
  put(account: string, message: StoredMessage) {
    this.#save({ account, message })
  }

  delete(account: string, ids: readonly string[]) {
    this.#removeRecordings(
      account,
      ids.map((id) => this.#of(account).messages.get(id)),
    )
    this.#save({ account, deleted: ids })
  }

  partner(account: string, id: string): Partner {
    return this.#of(account).partners.get(id) ?? {}
  }

  changePartner(account: string, partner: string, change: Partner) {
    this.#save({ account, partner, change })
  }

  memoryOf({ account, other }: Dialogue): Memory {
    return this.partner(account, other).memory ?? nothingYet
  }

  /** All that an account had. */
  forget(account: string): Promise<void> {
    this.#removeRecordings(account, this.#of(account).messages.values())
    this.#chats.delete(account)
    return this.#journal.forget(account)
  }

  #removeRecordings(account: string, messages: Iterable<StoredMessage | undefined>) {
    for (const message of messages) {
      const recording = message && recordingOf(message)
      if (recording) this.uploads.release(account, recording)
    }
  }

  #of(account: string): Chats {
    const chats = this.#chats.get(account) ?? { messages: new Map(), partners: new Map() }
    this.#chats.set(account, chats)
    return chats
  }

  #save(line: Line) {
    this.#journal.add(line)
    this.#take(line)
  }

  #take(line: Line) {
    const { messages, partners } = this.#of(line.account)
    if ('message' in line) messages.set(line.message.id, line.message)
    else if ('deleted' in line) for (const id of line.deleted) messages.delete(id)
    else partners.set(line.partner, { ...partners.get(line.partner), ...line.change })
  }
}
