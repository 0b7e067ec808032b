import { LearnersTable, OwnTable } from './OwnTable'

export const chatMessage = new OwnTable(
  'chat_message',
  {
    id: 'TEXT',
    clientId: 'TEXT',
    fromUserId: 'TEXT',
    toUserId: 'TEXT',
    messageType: 'TEXT',
    content: 'TEXT',
    entities: 'TEXT',
    sendTimeStr: 'TEXT',
    messageStatus: 'TEXT',
    mediaPath: 'TEXT',
    thumbMediaPath: 'TEXT',
    functionId: 'TEXT',
    isHaveRead: 'TEXT',
    streamRequestId: 'TEXT',
  },
  'id',
)

type MessageJson = Readonly<Record<string, unknown>> & { readonly id: string }

const ofDialogue = "AND (fromUserId = ? OR toUserId = ?) AND coalesce(functionId, '') = ?"

/** The newest messages of each dialogue, for a time without a network, and those that the server doesn't have yet. */
export class ChatMessageTable extends LearnersTable<typeof chatMessage> {
  protected readonly table = chatMessage

  /** The newest one first. */
  getMessages(other: string, functionId: string | null) {
    return this.use((rows) => rows.select(`${ofDialogue} ORDER BY rowid DESC`, other, other, functionId ?? ''))
  }

  /** Those of all dialogues that the learner has spoken. */
  getVoiceMessages() {
    return this.use((rows) => rows.select("AND messageType = 'voice'"))
  }

  /** Puts these in the place of all others of the dialogue. */
  replaceAll(other: string, functionId: string | null, messages: readonly MessageJson[]): Promise<void> {
    return this.use((rows) => {
      rows.delete(ofDialogue, other, other, functionId ?? '')
      // Those without an id would pass for one and the same.
      for (const message of messages.toReversed()) rows.replace({ ...message, id: message.id || null })
    })
  }
}
