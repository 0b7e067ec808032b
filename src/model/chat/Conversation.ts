import { parse } from 'valibot'
import type { Clock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { logHandle } from '#/base/log'
import { type Off, Store } from '#/base/Store'
import { read, readableOnes } from '#/base/schema'
import { Questions } from '#/base/timing/Questions'
import type { ChatMessageTable } from '#/data/databases/user/ChatMessageTable'
import type { SocketFailure, SocketManager } from '#/data/socket/SocketManager'
import type { VoiceRecording } from '#/model/recording/VoiceRecordingManager'
import type { ChatMessageManager } from './ChatMessageManager'
import type { ChatRepository, Dialogue } from './ChatRepository'
import { MessageInfo, messageSchema } from './MessageInfo'
import * as Talk from './Talk'
import type { VoiceMessages } from './VoiceMessages'

interface State extends Talk.Talk {
  /** "loading" until there is something to show, from the phone or from the server. */
  readonly status: 'loading' | 'ready' | 'failed'
  /** The other one is about to answer. */
  readonly isAwaiting: boolean
  readonly hasMore: boolean
  /** All is there: what the server knows, and what waits on this phone. */
  readonly isUpToDate: boolean
}

/** So long the other one seems to think. */
const thinkingMs = 30_000
/** For a time without a network. */
const keptMessages = 50
/** While a new phone takes in its dictionary, its databases answer late: the server is asked after so long at most. */
const rowsPatienceMs = 300

interface Roads {
  readonly socket: Pick<SocketManager, 'start' | 'isOpen' | 'onOpen' | 'onReceiveData' | 'sendPacket'>
  readonly outgoing: Pick<ChatMessageManager, 'sendMessage' | 'getWaiting' | 'withdraw' | 'onDelivery'>
  readonly recordings: Pick<VoiceMessages, 'keep' | 'forget'>
  readonly repository: Pick<ChatRepository, 'getDialogueMessageList' | 'deleteMessages'>
  readonly table: Pick<ChatMessageTable, 'getMessages' | 'replaceAll'>
  readonly clock: Pick<Clock, 'now' | 'after'>
}

/** What is said between the learner and one partner about one topic. It follows the socket while somebody watches. */
export class Conversation extends Store<State> {
  readonly #questions = new Questions()
  #stopThinking: Off = () => {}
  #rowsRead: Promise<void> | undefined
  #isOver = false
  /** Whether the server has told anything yet. */
  #hasAsked = false
  readonly #failures = new Events<SocketFailure>()
  readonly #replies = new Events<string>()

  constructor(
    readonly dialogue: Dialogue,
    private readonly learnerId: string,
    private readonly roads: Roads,
  ) {
    super({ ...Talk.emptyTalk, status: 'loading', isAwaiting: false, hasMore: false, isUpToDate: false })
  }

  /** Tells of a message that couldn't be sent, or that nobody could answer. */
  readonly onFailure = this.#failures.subscribe

  /** Tells the key of each reply that begins now, in contrast to those that the history brings. */
  readonly onReply = this.#replies.subscribe

  protected override watched(): Off {
    const { socket, outgoing } = this.roads
    const offs = [
      socket.onOpen(() => void this.#catchUp()),
      socket.onReceiveData((answer, requestId) => {
        if (!answer.ok) return void this.#fail(requestId, answer.error)
        const message = read(messageSchema, answer.value)
        if (message.ok && this.#concerns(message.value)) this.#receive(message.value)
      }),
      outgoing.onDelivery(({ clientId, id, failure }) => {
        if (failure) return this.#fail(clientId, failure)
        this.#change(Talk.mark(this.state, clientId, { id, messageStatus: 'send_succeed' }))
        const isAnswered = this.state.messages.some(({ streamRequestId }) => streamRequestId === clientId)
        if (this.state.activeClientId === clientId && !isAnswered) this.#think(true)
      }),
    ]
    socket.start()
    void this.#start()
    return () => {
      for (const off of offs) off()
    }
  }

  /** Another learner uses the phone from now on: nothing of this one's may be kept in the new one's tables. */
  end() {
    this.#isOver = true
  }

  /** For a topic that the learner has just thought of: nothing has been said, so nobody has to be waited for. */
  begin() {
    this.update({ status: 'ready' })
  }

  /** Without a network it waits for one, also beyond the end of the app. */
  send(text: string): void {
    const content = text.trim()
    if (content) this.sendAgain(this.#write('text', content))
  }

  /** The same for what the learner says. The phone keeps the recording. */
  async sendRecording(recording: VoiceRecording): Promise<void> {
    try {
      this.sendAgain(this.#write('voice', await this.roads.recordings.keep(recording)))
    } catch (exception) {
      logHandle(exception, 'A recording can not be kept')
      this.#failures.tell({ code: -1, message: '语音消息发送失败' })
    }
  }

  /** For a message that nobody took, or that nobody answered. */
  sendAgain(message: MessageInfo): void {
    const outgoing = { ...message, messageStatus: 'send_going' } as const
    this.#change(Talk.ask(this.state, outgoing))
    this.update({ status: 'ready' })
    this.#think(this.roads.socket.isOpen)
    void this.roads.outgoing.sendMessage(outgoing)
  }

  /** Asks for the newest messages once more. */
  async refresh(): Promise<void> {
    if (this.state.status === 'failed') this.update({ status: 'loading' })
    let asked = this.state.messages
    const page = await this.#questions.ask(() => {
      asked = this.state.messages
      return this.roads.repository.getDialogueMessageList(this.dialogue)
    })
    if (!page) {
      await this.#followWaiting()
      const isShown = this.state.status === 'ready' || this.state.messages.length > 0
      return this.update({ status: isShown ? 'ready' : 'failed' })
    }
    const hadMore = this.state.messages.length > page.records.length && this.state.hasMore
    this.#change(Talk.takeNewest(this.state, page.records, asked, this.#hasAsked))
    this.#hasAsked = true
    if (this.state.messages.length > 0) this.update({ status: 'ready' })
    await this.#followWaiting()
    this.update({ status: 'ready', hasMore: hadMore || (page.page?.isHaveNext ?? false), isUpToDate: true })
    if (!this.state.activeClientId) this.#think(false)
  }

  async loadMore(): Promise<boolean> {
    const page = await this.#questions.ask(() => {
      const last = this.state.messages.findLast(({ id }) => id)
      return this.roads.repository.getDialogueMessageList(this.dialogue, last?.id)
    })
    if (!page) return false
    this.#change(Talk.addOlder(this.state, page.records))
    this.update({ hasMore: page.page?.isHaveNext ?? false })
    return true
  }

  /** False when the server has the message still. One that never got there is only on this phone. */
  async remove(message: MessageInfo): Promise<boolean> {
    if (!message.id) await this.roads.outgoing.withdraw(message)
    if (message.id && !(await this.#delete([message.id]))) return false
    this.#change(Talk.remove(this.state, message))
    void this.roads.recordings.forget(message)
    return true
  }

  /** Deletes all that was said. */
  async clear(): Promise<boolean> {
    if (!(await this.#delete())) return false
    for (const message of this.state.messages) {
      if (!message.id) await this.roads.outgoing.withdraw(message)
      void this.roads.recordings.forget(message)
    }
    this.#change(Talk.emptyTalk)
    this.#keep([]) // the phone may have some that nobody has looked at since the app began
    this.update({ hasMore: false })
    this.#think(false)
    return true
  }

  async #delete(ids?: readonly string[]): Promise<boolean> {
    const isDeleted = await this.roads.repository.deleteMessages(this.dialogue, ids)
    if (isDeleted) this.#questions.outdate()
    return isDeleted
  }

  async #start() {
    const patience = new Promise<void>((resolve) => this.roads.clock.after(rowsPatienceMs, resolve))
    this.#rowsRead ??= Promise.race([this.#readRows(), patience])
    await this.#rowsRead
    // Otherwise the socket tells as soon as it opens.
    if (this.roads.socket.isOpen) await this.#catchUp()
    else await this.refresh()
  }

  async #readRows() {
    try {
      const { other, functionId } = this.dialogue
      const rows = parse(readableOnes(messageSchema), await this.roads.table.getMessages(other, functionId))
      const isLate = this.#hasAsked
      this.#change(isLate ? Talk.addUnsent(this.state, rows) : Talk.addOlder(this.state, rows))
      if (isLate) await this.#followWaiting()
      if (rows.length > 0) this.update({ status: 'ready' })
    } catch (exception) {
      logHandle(exception, 'The messages on the phone are out of reach')
    }
  }

  /** After a new connection: fetches what was said meanwhile. */
  async #catchUp() {
    await this.#rowsRead
    await this.refresh()
    this.#acknowledge()
  }

  /** Shows what is still on its way, and what nobody took while nobody watched. */
  async #followWaiting() {
    const before = this.state.messages // what is written from now on may not be among those that wait
    const waiting = (await this.roads.outgoing.getWaiting())?.filter(this.#concerns)
    if (!waiting) return
    let talk: Talk.Talk = this.state
    for (const message of waiting)
      if (!talk.messages.some(({ clientId }) => clientId === message.clientId)) talk = Talk.ask(talk, message)
    const isLost = (message: MessageInfo) =>
      message.messageStatus === 'send_going' && !waiting.some(({ clientId }) => clientId === message.clientId)
    for (const message of talk.messages)
      if (before.includes(message) && isLost(message))
        talk = Talk.mark(talk, message.clientId, { messageStatus: 'send_failed' })
    this.#change(talk)
  }

  /** Also asks for the rest of a reply that was cut off. */
  #acknowledge() {
    this.roads.socket.sendPacket({ type: 'ack', dataBody: { other: this.dialogue.other } })
  }

  #concerns = ({ fromUserId, toUserId, functionId }: MessageInfo) =>
    [fromUserId, toUserId].includes(this.dialogue.other) && (functionId || null) === this.dialogue.functionId

  #write(messageType: string, content: unknown): MessageInfo {
    return {
      id: '',
      clientId: crypto.randomUUID(),
      fromUserId: this.learnerId,
      toUserId: this.dialogue.other,
      messageType,
      content,
      sendTimeStr: new Date(this.roads.clock.now()).toISOString(),
      functionId: this.dialogue.functionId,
      messageStatus: 'send_going',
      streamRequestId: null,
      offset: null,
    }
  }

  #fail(clientId: string | null, failure: SocketFailure) {
    if (!clientId || !this.state.messages.some((message) => message.clientId === clientId)) return
    this.#change(Talk.fail(this.state, clientId))
    if (!this.state.activeClientId) this.#think(false)
    this.#failures.tell(failure)
  }

  #receive(message: MessageInfo) {
    const before = this.state.messages
    const isReply = message.fromUserId === this.dialogue.other
    const talk = Talk.receive(this.state, message, this.dialogue.other)
    if (isReply && talk.messages.length > before.length) this.#replies.tell(MessageInfo.keyOf(message))
    this.#change(talk)
    if (this.state.messages === before) return
    this.#think(!isReply && Boolean(this.state.activeClientId))
    if (isReply && !MessageInfo.isActiveStream(message)) this.#acknowledge()
  }

  #think(isAwaiting: boolean) {
    this.#stopThinking()
    this.update({ isAwaiting })
    if (isAwaiting) this.#stopThinking = this.roads.clock.after(thinkingMs, () => this.update({ isAwaiting: false }))
  }

  /** What still grows is kept once it is whole. */
  #change({ messages, activeClientId, interruptedClientIds }: Talk.Talk) {
    const settled = (all: readonly MessageInfo[]) => all.filter((one) => !MessageInfo.isActiveStream(one))
    const before = settled(this.state.messages)
    this.update({ messages, activeClientId, interruptedClientIds })
    const after = settled(messages)
    if (before.length !== after.length || before.some((one, at) => one !== after[at])) this.#keep(after)
  }

  #keep(messages: readonly MessageInfo[]) {
    if (this.#isOver) return
    const { other, functionId } = this.dialogue
    this.roads.table
      .replaceAll(other, functionId, messages.slice(0, keptMessages))
      .catch((exception) => logHandle(exception, 'The messages are not kept on the phone'))
  }
}
