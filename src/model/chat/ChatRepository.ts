import type { Services } from '#/base/Services'
import { type DataList, dataList } from '#/data/http/DataList'
import { HttpManager } from '#/data/http/HttpManager'
import { type ChatAgent, type ChatUser, chatAgentSchema } from './ChatAgent'
import { type MessageInfo, messageSchema } from './MessageInfo'

/** Which messages belong together: those with the same partner about the same topic. */
export interface Dialogue {
  readonly other: string
  /** Nothing for the coach, who has a single topic. */
  readonly functionId: string | null
}

/** What the API knows of the learner's chats. What is said now goes over the socket. */
export class ChatRepository {
  static make = ({ get }: Services) => new ChatRepository(get(HttpManager))

  constructor(private readonly http: HttpManager) {}

  /** Empty when they can't be had. */
  async getAgentList(): Promise<readonly ChatAgent[]> {
    const answer = await this.http.ask('/v1/im/agent/list', dataList(chatAgentSchema))
    return answer.ok ? answer.value.records : []
  }

  /** Gives the agent as the server has it from now on; nothing when it couldn't be saved. */
  async saveAgent(agent: ChatAgent): Promise<ChatAgent | undefined> {
    const answer = await this.http.ask('/v1/im/user/agent/save', chatAgentSchema, { method: 'POST', json: agent })
    return answer.ok ? answer.value : undefined
  }

  /** The newest messages first, or those before one. Nothing when they can't be had. */
  async getDialogueMessageList(
    { other, functionId }: Dialogue,
    lastListId?: string,
  ): Promise<DataList<MessageInfo> | undefined> {
    const params = { other, functionId: functionId ?? undefined, lastListId }
    const answer = await this.http.ask('/v2/im/dialogue/message/list', dataList(messageSchema), {
      params,
      showError: false,
    })
    return answer.ok ? answer.value : undefined
  }

  /** Deletes these messages, or all of the dialogue. False when the server has them still. */
  deleteMessages(dialogue: Dialogue, ids?: readonly string[]): Promise<boolean> {
    return this.#change('/v1/im/message/delete', { ...dialogue, ids })
  }

  setChatUserRemark(other: string, remarkName: string): Promise<boolean> {
    return this.#change('/im/user/setRemark', { other, remarkName, remarkInfo: null })
  }

  setSticky({ userId: other }: ChatUser, isSticky: boolean): Promise<boolean> {
    return this.#change('/im/setStickyChat', { other, isSticky })
  }

  setBlocked({ userId: other }: ChatUser, isBlocked: boolean): Promise<boolean> {
    return this.#change('/im/blockDialogue', { other, duration: isBlocked ? 'baned' : 'unban' })
  }

  setArchived({ userId: other }: ChatUser, isArchived: boolean): Promise<boolean> {
    return this.#change('/im/archiveDialogue', { other, isArchived })
  }

  async #change(path: string, params: object): Promise<boolean> {
    const { code } = await this.http.postJson(path, { params: { ...params }, showError: true })
    return code === 200
  }
}
