import { basename } from 'node:path'
import type postgres from 'postgres'
import type { ChatAgent, ChatUser } from '#/model/chat/ChatAgent'
import type { MessageInfo } from '#/model/chat/MessageInfo'
import type { ApiDatabase } from '../ApiDatabase'
import { isId } from '../accounts/Accounts'
import { Lease } from '../Lease'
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

/** A question that its server, which is gone, has left open. */
export interface LeftQuestion extends StoredMessage {
  /** How many servers have begun to answer it, this one included. */
  readonly tries: number
}

/** As it lies in its table. */
interface Row extends Pick<StoredMessage, 'id' | 'clientId' | 'messageType' | 'messageStatus' | 'streamRequestId'> {
  readonly accountId: string
  readonly partner: string
  readonly topic: string
  readonly isOwn: boolean
  readonly content: postgres.JSONValue
  readonly sentAt: Date
  readonly isOpen: boolean
  readonly heard: string | null
  readonly worker: string
}

function readRow({ accountId, partner, topic, isOwn, sentAt, isOpen, heard, ...row }: Row): StoredMessage {
  const { id, clientId, messageType, content, messageStatus, streamRequestId } = row
  return {
    ...{ id, clientId, messageType, content, messageStatus, streamRequestId },
    ...(isOwn ? { fromUserId: accountId, toUserId: partner } : { fromUserId: partner, toUserId: accountId }),
    sendTimeStr: sentAt.toISOString(),
    functionId: topic || null,
    ...(isOwn && { isOpen }),
    ...(heard !== null && { heard }),
  }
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

/** Which messages belong together: those with the same partner about the same topic. */
export interface Dialogue {
  readonly account: string
  readonly other: string
  readonly functionId: string | null
}

/** What learners and their partners have said to each other. A question is answered by the server that took it. */
export class Dialogues {
  readonly #lease: Lease

  /** @param uploads has the recordings of voice messages, which go with them. */
  constructor(
    private readonly db: ApiDatabase,
    private readonly uploads: Pick<Uploads, 'release'>,
  ) {
    this.#lease = new Lease(db, 15)
  }

  /** The last messages, or the last ones before another one, the oldest first. */
  async lastOf(dialogue: Dialogue, most: number, beforeId?: string): Promise<StoredMessage[]> {
    const { sql } = this.db
    if (beforeId && !isId(beforeId)) return []
    const isEarlier = beforeId
      ? sql`and position < (select position from chat_messages where id = ${beforeId} and account_id = ${dialogue.account})`
      : sql``
    const found = await this.#find(sql`${this.#isOf(dialogue)} ${isEarlier} order by position desc limit ${most}`)
    return found.reverse()
  }

  /** Questions to this partner that nobody has answered yet. */
  openQuestions(account: string, other: string): Promise<StoredMessage[]> {
    return this.#find(this.db.sql`account_id = ${account} and partner = ${other} and is_open order by position`)
  }

  /** Whether a server is answering it. */
  async isAtWork({ id }: StoredMessage): Promise<boolean> {
    return (await this.#find(this.db.sql`id = ${id} and is_open and leased_until > now()`)).length > 0
  }

  /** These are still being answered here. The answer are those that aren't any more: somebody else has seen to them. */
  async extend(ids: readonly string[]): Promise<string[]> {
    const own = await this.db.sql<{ id: string }[]>`
      update chat_messages set ${this.#lease.goOn}
      where id = any(${ids as string[]}) and is_open and ${this.#lease.isOwn} returning id`
    return ids.filter((id) => !own.some((question) => question.id === id))
  }

  /** Open questions whose server is gone: they are this one's now. */
  async takeLeft(): Promise<LeftQuestion[]> {
    const left = await this.db.sql<(Row & { tries: number })[]>`
      update chat_messages set ${this.#lease.begin}
      where id in (
        select id from chat_messages where is_open and ${this.#lease.isFree}
        order by leased_until, position limit 20 for update skip locked
      )
      returning *`
    return left.map((row) => ({ ...readRow(row), tries: row.tries }))
  }

  /** This server ends. */
  async giveBack() {
    await this.db.sql`update chat_messages set ${this.#lease.giveBack} where is_open and ${this.#lease.isOwn}`
  }

  /** Whether a learner has ever said something. */
  async hasSpoken(account: string): Promise<boolean> {
    return (await this.#find(this.db.sql`account_id = ${account} and is_own limit 1`)).length > 0
  }

  /** By the id that the app gave it. */
  async find(account: string, clientId: string): Promise<StoredMessage | undefined> {
    const [found] = await this.#find(
      this.db.sql`account_id = ${account} and client_id = ${clientId} and client_id <> ''`,
    )
    return found
  }

  /** Fails when the learner has said the same already: see `isTaken`. */
  async add({ account, other, functionId }: Dialogue, message: StoredMessage) {
    const { id, clientId, messageType, content, messageStatus, streamRequestId } = message
    const row: Row = {
      ...{ id, clientId, messageType, messageStatus, streamRequestId },
      content: content as postgres.JSONValue, // it came as that
      ...{ accountId: account, partner: other, topic: functionId ?? '' },
      isOwn: message.fromUserId === account,
      sentAt: new Date(message.sendTimeStr),
      isOpen: message.isOpen ?? false,
      heard: message.heard ?? null,
      worker: this.#lease.worker,
    }
    await this.db.sql`insert into chat_messages ${this.db.sql({ ...row })}`
  }

  /** The first words of a partner, which count once. */
  meet(dialogue: Dialogue, greeting: StoredMessage, partner: Partner): Promise<void> {
    const { account, other } = dialogue
    return this.db.transaction(async () => {
      await this.db.lock(`meeting of ${account}`)
      if ((await this.partner(account, other)).hasDialogue) return
      await this.add(dialogue, greeting)
      await this.changePartner(account, other, { ...partner, hasDialogue: true })
    })
  }

  /** A message that has been deleted stays so. */
  async note({ id }: StoredMessage, heard: string) {
    await this.db.sql`update chat_messages set heard = ${heard} where id = ${id}`
  }

  /** Nobody answers the question any more. False when somebody has, or when it is deleted. */
  async close({ id }: StoredMessage, messageStatus = 'send_succeed'): Promise<boolean> {
    const closed = await this.db.sql`
      update chat_messages set is_open = false, message_status = ${messageStatus} where id = ${id} and is_open returning id`
    return closed.length > 0
  }

  /** The reply to a question. False when that isn't open any more: then nothing is written. */
  answer(dialogue: Dialogue, question: StoredMessage, reply: StoredMessage): Promise<boolean> {
    return this.db.transaction(async () => {
      const isFirst = await this.close(question)
      if (isFirst) await this.add(dialogue, reply)
      return isFirst
    })
  }

  /** These messages, or all of the dialogue. The answer are the ids of those that were there. */
  async delete(dialogue: Dialogue, ids?: readonly string[] | null): Promise<string[]> {
    const wanted = ids?.filter(isId)
    if (wanted?.length === 0) return []
    return this.db.transaction(async () => {
      const { sql } = this.db
      const deleted = await sql<Row[]>`
        delete from chat_messages where ${this.#isOf(dialogue)} ${wanted ? sql`and id in ${sql(wanted)}` : sql``} returning *`
      for (const recording of deleted.map((row) => recordingOf(readRow(row))))
        if (recording) await this.uploads.release(dialogue.account, recording)
      return deleted.map(({ id }) => id)
    })
  }

  async partner(account: string, id: string): Promise<Partner> {
    const [found] = await this.db.sql<{ chosen: Partner }[]>`
      select chosen from chat_partners where account_id = ${account} and partner = ${id}`
    return found?.chosen ?? {}
  }

  async changePartner(account: string, partner: string, change: Partner) {
    await this.db.sql`
      insert into chat_partners ${this.db.sql({ accountId: account, partner, chosen: { ...change } })}
      on conflict (account_id, partner) do update set chosen = chat_partners.chosen || excluded.chosen`
  }

  async memoryOf({ account, other }: Dialogue): Promise<Memory> {
    return (await this.partner(account, other)).memory ?? nothingYet
  }

  #isOf({ account, other, functionId }: Dialogue): postgres.Fragment {
    return this.db.sql`account_id = ${account} and partner = ${other} and topic = ${functionId ?? ''}`
  }

  async #find(condition: postgres.Fragment): Promise<StoredMessage[]> {
    return (await this.db.sql<Row[]>`select * from chat_messages where ${condition}`).map(readRow)
  }
}
