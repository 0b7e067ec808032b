import { randomUUID } from 'node:crypto'
import { setImmediate as nextTurn, setTimeout as pause } from 'node:timers/promises'
import type { MessageInfo } from '#/model/chat/MessageInfo'
import type { Account, Accounts } from '../accounts/Accounts'
import { workFor } from '../asking'
import type { inTurnOfEach } from '../inTurnOfEach'
import { ModelError } from '../language/modelServer'
import type { Neighbours } from '../Neighbours'
import type { OpenSockets } from '../OpenSockets'
import type { Answerer } from './Answerer'
import type { Dialogue, Dialogues, StoredMessage } from './Dialogues'

const beatMs = 4000
/** A question during which the server ended so often is to blame for it. */
const mostTries = 3
/** So long another server has to end its answer. */
const patienceMs = 1000

interface App {
  readonly accounts: Pick<Accounts, 'find'>
  readonly dialogues: Dialogues
  readonly neighbours: Pick<Neighbours, 'tell' | 'hear'>
  readonly sockets: Pick<OpenSockets, 'tell'>
}

interface Reply {
  readonly id: string
  readonly dialogue: Dialogue
  question: StoredMessage
  readonly life: AbortController
  text: string
}

const warn = (error: unknown) => console.warn('A question stays open:', error)

/** A message of the one who isn't the learner. */
export const say = (
  { account, other, functionId }: Dialogue,
  { text = '', id = randomUUID() as string, streamRequestId = null as string | null },
): StoredMessage => ({
  id,
  clientId: '',
  fromUserId: other,
  toUserId: account,
  messageType: 'text',
  content: text,
  sendTimeStr: new Date().toISOString(),
  functionId,
  messageStatus: 'done',
  streamRequestId,
})

/**
 * The replies that are being given, piece by piece, on all phones of their learners. One goes on when its learner loses the
 * network, and ends when the next question comes. What another server leaves open is answered here.
 */
export class Replies {
  /** Those that still grow here, by the ids of their questions. */
  readonly #growing = new Map<string, Reply>()
  readonly #end = new AbortController()

  /** Also for what another server had begun. */
  readonly #beat = setInterval(() => {
    this.#staying = this.#stayAtWork().catch(warn)
  }, beatMs).unref()
  #staying: Promise<void> | undefined

  /** @param changeInTurn for what changes the conversations of a learner. */
  constructor(
    private readonly app: App,
    private readonly answerer: Answerer,
    private readonly changeInTurn: ReturnType<typeof inTurnOfEach>,
  ) {
    const { neighbours } = app
    neighbours.hear<string>('repeat the answer', (id) => this.#repeat(id))
    neighbours.hear<string>('end the answer', (id) => {
      const reply = this.#growing.get(id)
      if (!reply) return
      const isHeard = answerer.remembered(reply.dialogue.account) // what was said counts for the next answer
      isHeard.then(() => this.#interrupt(reply)).catch(warn)
    })
  }

  begin(account: Account, dialogue: Dialogue, question: StoredMessage) {
    this.#reply(account, dialogue, question).catch(warn)
  }

  /** Says once more what has been said of a reply, wherever it is given. */
  repeat(questionId: string) {
    if (!this.#repeat(questionId)) this.app.neighbours.tell('repeat the answer', questionId)
  }

  /** The question is gone. */
  drop(questionId: string) {
    const reply = this.#growing.get(questionId)
    if (reply) this.#stop(reply)
    else this.app.neighbours.tell('end the answer', questionId)
  }

  /** The learner says something new. Another server has a moment to write down what it has answered so far. */
  async endAll({ account, other, functionId }: Dialogue, newClientId: string) {
    for (const question of await this.app.dialogues.openQuestions(account, other)) {
      if ((question.functionId ?? '') !== (functionId ?? '') || question.clientId === newClientId) continue
      const reply = this.#growing.get(question.id)
      if (reply) {
        await this.#interrupt(reply)
        continue
      }
      this.app.neighbours.tell('end the answer', question.id)
      const end = Date.now() + patienceMs
      while (Date.now() < end && (await this.app.dialogues.isAtWork(question))) await pause(20)
      await this.app.dialogues.close(question)
    }
  }

  /** An account that goes hears no answers any more. */
  forget(account: string) {
    for (const { question, life } of this.#growing.values()) if (question.fromUserId === account) life.abort()
  }

  /** What other servers had begun. */
  async answerLeft() {
    if (this.#end.signal.aborted) return
    for (const question of await this.app.dialogues.takeLeft()) {
      const account = await this.app.accounts.find(question.fromUserId)
      if (!account || this.#growing.has(question.id)) continue
      const asker = { network: '', account: account.id, isNamed: Boolean(account.username) }
      const dialogue = { account: account.id, other: question.toUserId, functionId: question.functionId }
      if (question.tries > mostTries) await this.#fail(question)
      else workFor(asker, () => this.begin(account, dialogue, question))
    }
  }

  /** Others may answer from now on what is still open. */
  async close() {
    this.#end.abort()
    clearInterval(this.#beat)
    await this.#staying
    await this.app.dialogues.giveBack().catch(warn)
  }

  async #stayAtWork() {
    const lost = this.#growing.size > 0 ? await this.app.dialogues.extend([...this.#growing.keys()]) : []
    for (const reply of lost.map((id) => this.#growing.get(id))) if (reply) this.#stop(reply)
    await this.answerLeft()
  }

  async #reply(account: Account, dialogue: Dialogue, question: StoredMessage) {
    const reply: Reply = { id: randomUUID(), dialogue, question, life: new AbortController(), text: '' }
    const signal = AbortSignal.any([reply.life.signal, this.#end.signal])
    this.#growing.set(question.id, reply)
    await nextTurn() // the copy of the question comes first
    try {
      reply.question = await this.answerer.listen(question, signal)
      for await (const piece of this.answerer.answer(account, dialogue, reply.question, signal)) {
        if (signal.aborted) return
        this.#tell(reply, { content: piece, offset: reply.text.length })
        reply.text += piece
      }
      if (signal.aborted) return
      if (!reply.text.trim()) throw new ModelError('broken', 'The answer was empty')
      await this.changeInTurn(account.id, async () => {
        if (!signal.aborted) await this.#finish(reply, reply.text)
      })
    } catch (error) {
      if (signal.aborted) return
      console.warn(`The coach has no answer: ${error instanceof ModelError ? error.message : error}`)
      await this.#fail(question)
    } finally {
      this.#stop(reply)
    }
  }

  /** False when the answer isn't given here. */
  #repeat(questionId: string): boolean {
    const reply = this.#growing.get(questionId)
    if (reply) this.#tell(reply, { content: reply.text, offset: 0 })
    return reply !== undefined
  }

  /** Nobody waits for the reply any more. */
  #stop(reply: Reply) {
    reply.life.abort()
    if (this.#growing.get(reply.question.id) === reply) this.#growing.delete(reply.question.id)
  }

  /** The learner may ask it again. */
  async #fail(question: StoredMessage) {
    const { clientId, fromUserId } = question
    if (await this.app.dialogues.close(question, 'send_failed'))
      this.app.sockets.tell(fromUserId, { errorCode: 503, errorMessage: null }, { requestId: clientId })
  }

  /** What was said stays, and ends as somebody does who is cut short. */
  async #interrupt(reply: Reply) {
    this.#stop(reply)
    const text = reply.text.trimEnd()
    if (text) await this.#finish(reply, text.endsWith('...') ? text : `${text}...`)
    else await this.app.dialogues.close(reply.question)
  }

  async #finish(reply: Reply, text: string) {
    const { dialogue, question } = reply
    const message = say(dialogue, { text, id: reply.id, streamRequestId: question.clientId })
    const isFirst = await this.app.dialogues.answer(dialogue, question, message)
    this.#stop(reply) // nobody can cut it short any more
    if (isFirst) this.app.sockets.tell(dialogue.account, message)
  }

  #tell({ dialogue, id, question }: Reply, piece: Pick<MessageInfo, 'content' | 'offset'>) {
    const message = say(dialogue, { id, streamRequestId: question.clientId })
    this.app.sockets.tell(dialogue.account, { ...message, ...piece, messageStatus: 'streaming' })
  }
}
