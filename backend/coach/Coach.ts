import { randomUUID } from 'node:crypto'
import { read } from '#/base/schema'
import { type MessageInfo, messageSchema } from '#/model/chat/MessageInfo'
import { isTaken } from '../ApiDatabase'
import type { Account, Accounts } from '../accounts/Accounts'
import { inTurnOfEach } from '../inTurnOfEach'
import { type Language, longestText } from '../language/Language'
import type { Neighbours } from '../Neighbours'
import type { OpenSockets } from '../OpenSockets'
import type { Uploads } from '../Uploads'
import { Answerer, coachId, partners } from './Answerer'
import type { Dialogue, Dialogues, StoredMessage } from './Dialogues'
import type { ReadText } from './discuss'
import { Replies, say } from './Replies'

/** Not every browser records an M4A. */
const recordingFormats = ['m4a', 'ogg', 'webm'] as const

interface App {
  readonly accounts: Pick<Accounts, 'find'>
  readonly dialogues: Dialogues
  readonly language: Language
  readonly neighbours: Pick<Neighbours, 'tell' | 'hear'>
  readonly sockets: OpenSockets
  readonly uploads: Pick<Uploads, 'open' | 'save'>
  /** What a learner may read of an article. */
  findText(account: Account, articleId: string): Promise<ReadText | undefined>
}

/** How a message came. */
interface Arrival {
  readonly socket?: unknown
  /** Of a voice message. */
  readonly recording?: Uint8Array
}

/** Takes what learners say in the chats, and has it answered. */
export class Coach {
  /** For what changes the conversations of a learner. */
  readonly #changeInTurn = inTurnOfEach()
  readonly #answerer: Answerer
  readonly #replies: Replies

  constructor(private readonly app: App) {
    this.#answerer = new Answerer(app)
    this.#replies = new Replies(app, this.#answerer, this.#changeInTurn)
  }

  /** Two who haven't met begin with what the coach can do, and what it can't. */
  async meet(account: Account): Promise<void> {
    if ((await this.app.dialogues.partner(account.id, coachId)).hasDialogue) return
    const dialogue = { account: account.id, other: coachId, functionId: null }
    const [text, memory] = this.#answerer.greet(account)
    await this.app.dialogues.meet(dialogue, say(dialogue, { text }), memory ? { memory } : {})
  }

  /**
   * Takes what a learner writes, and gives the server's copy. The app sends a message again when it missed the answer: it
   * counts once. One whose reply had failed is asked anew.
   *
   * @param options.socket the one it came by, whose app has it already.
   */
  async take(account: Account, body: unknown, arrival: Arrival = {}): Promise<unknown> {
    const message = read(messageSchema, body)
    if (!message.ok || !message.value.clientId || !partners.includes(message.value.toUserId)) return body
    const { toUserId: other, content } = message.value
    const refusal = { errorCode: 400, errorMessage: null }
    if (JSON.stringify(content ?? null).length > longestText) return refusal
    // The turn comes before any question to the database: those who wait keep their order.
    return this.#changeInTurn(account.id, async () =>
      (await this.app.dialogues.partner(account.id, other)).isBlock
        ? refusal
        : this.#take(account, message.value, arrival),
    )
  }

  async #take(account: Account, message: MessageInfo, { socket, recording }: Arrival): Promise<StoredMessage> {
    const { toUserId: other, functionId, clientId, messageType, content } = message
    const known = await this.app.dialogues.find(account.id, clientId)
    if (known && known.messageStatus !== 'send_failed') return known

    const dialogue = { account: account.id, other, functionId }
    await this.#replies.endAll(dialogue, clientId)
    if (known) await this.app.dialogues.delete(dialogue, [known.id]) // it is the last one now
    const question: StoredMessage = {
      id: known?.id ?? randomUUID(),
      clientId,
      fromUserId: account.id,
      toUserId: other,
      messageType,
      content: recording ? { ...(content as object), url: await this.#keep(account, recording, content) } : content,
      sendTimeStr: new Date().toISOString(),
      functionId,
      messageStatus: 'send_succeed',
      streamRequestId: null,
      isOpen: true,
    }
    try {
      await this.app.dialogues.add(dialogue, question)
    } catch (error) {
      const same = isTaken(error) && (await this.app.dialogues.find(account.id, clientId))
      if (same) return same // it came through another server at the same time
      throw error
    }
    this.app.sockets.tell(account.id, question, { except: socket })
    this.#replies.begin(account, dialogue, question)
    return question
  }

  /**
   * For an app that opens a dialogue, or had lost the network: it gets what has been said of the present reply. A question that
   * stayed without one, since its server was stopped, is answered now.
   */
  async resume(account: Account, other: string): Promise<void> {
    this.app.language.prepare()
    await this.#changeInTurn(account.id, async () => {
      for (const { id } of await this.app.dialogues.openQuestions(account.id, other)) this.#replies.repeat(id)
    })
    await this.#replies.answerLeft()
  }

  /** Deletes these messages, or all of the dialogue. A question that is gone gets no answer any more. */
  delete(dialogue: Dialogue, ids: readonly string[] | null): Promise<void> {
    return this.#changeInTurn(dialogue.account, async () => {
      for (const id of await this.app.dialogues.delete(dialogue, ids)) this.#replies.drop(id)
    })
  }

  /** An account that goes hears no answers any more. */
  forget(account: string) {
    this.#replies.forget(account)
  }

  /** Others may answer from now on what is still open. */
  close(): Promise<void> {
    return this.#replies.close()
  }

  /** Where it can be heard, on the server of the recordings. */
  async #keep({ id }: Account, recording: Uint8Array, content: unknown): Promise<string> {
    const { format } = content as { format?: unknown }
    const ending = recordingFormats.find((known) => known === format) ?? recordingFormats[0]
    return `/uploads/${await this.app.uploads.save(id, `voice.${ending}`, recording)}`
  }
}
