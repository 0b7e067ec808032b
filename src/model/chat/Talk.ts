import { MessageInfo } from './MessageInfo'

/** A conversation as the learner sees it, and what it waits for. */
export interface Talk {
  /** The newest one first. */
  readonly messages: readonly MessageInfo[]
  /** The client id of the question that the learner waits to have answered. */
  readonly activeClientId: string | undefined
  /** Questions that nobody waits for any more: what still comes as their answer changes nothing. */
  readonly interruptedClientIds: ReadonlySet<string>
}

export const emptyTalk: Talk = { messages: [], activeClientId: undefined, interruptedClientIds: new Set() }

const isSame = (one: MessageInfo, other: MessageInfo) =>
  (one.id !== '' && one.id === other.id) ||
  (one.clientId !== '' && one.clientId === other.clientId) ||
  (one.streamRequestId !== null && one.streamRequestId === other.streamRequestId)

/** A piece that doesn't say to which reply it belongs goes to the one that grows. */
const findReply = ({ messages }: Talk, piece: MessageInfo) =>
  piece.id || piece.clientId || piece.streamRequestId
    ? messages.find((one) => isSame(one, piece))
    : messages.find(MessageInfo.isActiveStream)

const replace = (talk: Talk, known: MessageInfo, message: MessageInfo): Talk => ({
  ...talk,
  messages: talk.messages.map((one) => (one === known ? message : one)),
})

const without = (talk: Talk, message: MessageInfo | undefined): Talk =>
  message ? { ...talk, messages: talk.messages.filter((one) => one !== message) } : talk

const cutShort = (text: string) => (text.trimEnd().endsWith('...') ? text.trimEnd() : `${text.trimEnd()}...`)

/** The learner says something new: a reply that still grows ends here, as somebody does who is cut short. */
function interrupt(talk: Talk): Talk {
  const growing = talk.messages.filter(MessageInfo.isActiveStream)
  const given = [talk.activeClientId, ...growing.map(({ streamRequestId }) => streamRequestId)].filter(Boolean)
  return {
    activeClientId: undefined,
    interruptedClientIds: new Set([...talk.interruptedClientIds, ...(given as string[])]),
    messages: talk.messages.flatMap((message) => {
      if (!growing.includes(message)) return message
      const text = MessageInfo.getText(message)
      return text.trim() ? { ...message, content: cutShort(text), messageStatus: 'done' as const } : []
    }),
  }
}

/** Puts a question last, also one that is asked again, and waits for its answer. */
export function ask(talk: Talk, question: MessageInfo): Talk {
  const { messages, interruptedClientIds } = interrupt(talk)
  return {
    messages: [question, ...messages.filter(({ clientId }) => clientId !== question.clientId)],
    activeClientId: question.clientId,
    interruptedClientIds: new Set([...interruptedClientIds].filter((id) => id !== question.clientId)),
  }
}

/** Changes what became of one of the learner's messages. */
export function mark(talk: Talk, clientId: string, change: Partial<MessageInfo>): Talk {
  const message = talk.messages.find((one) => one.clientId === clientId)
  return message ? replace(talk, message, { ...message, ...change }) : talk
}

/** There will be no answer, and what had come of it is worth nothing. */
export function fail(talk: Talk, clientId: string): Talk {
  const part = talk.messages.find((one) => one.streamRequestId === clientId && MessageInfo.isActiveStream(one))
  const { activeClientId } = talk
  return {
    ...mark(without(talk, part), clientId, { messageStatus: 'send_failed' }),
    activeClientId: activeClientId === clientId ? undefined : activeClientId,
  }
}

/** The text of a reply with its next piece. A piece that came before adds nothing, and neither does one after a gap. */
function join(known: string, text: string, offset = known.length): string {
  return offset <= known.length && offset + text.length > known.length ? known.slice(0, offset) + text : known
}

/**
 * Takes what arrives, in whatever order and however often: the server's copy of an own message, a message as a whole, or a
 * piece of a reply.
 */
export function receive(talk: Talk, message: MessageInfo, peerId: string): Talk {
  const known = findReply(talk, message)
  if (message.fromUserId !== peerId) {
    if (known) return replace(talk, known, { ...known, id: message.id, messageStatus: 'send_succeed' })
    return ask(talk, { ...message, messageStatus: 'send_succeed' }) // written on another phone
  }
  const question = message.streamRequestId ?? known?.streamRequestId ?? null
  if (question && talk.interruptedClientIds.has(question)) return talk
  if (question && talk.activeClientId && talk.activeClientId !== question) return talk
  if (known && !MessageInfo.isActiveStream(known)) return talk // it has ended

  const id = message.id || known?.id || ''
  const before = known && [id, ''].includes(known.id) ? MessageInfo.getText(known) : '' // another id: it is told anew
  const text = MessageInfo.getText(message)
  const isGrowing = MessageInfo.isActiveStream(message)
  const content = isGrowing ? join(before, text, message.offset ?? undefined) : text || before
  if (message.messageType !== 'text') return { ...talk, messages: [message, ...talk.messages] }
  if (!content.trim() || (isGrowing && content === before)) return talk
  const messageStatus = isGrowing ? 'receive_going' : 'done'
  const reply: MessageInfo = { ...message, id, streamRequestId: question, content, offset: null, messageStatus }
  const next = known ? replace(talk, known, reply) : { ...talk, messages: [reply, ...talk.messages] }
  return isGrowing || next.activeClientId !== question ? next : { ...next, activeClientId: undefined }
}

/**
 * Takes the newest messages as the server has them.
 *
 * @param asked the messages that were there when the question left: what came since then is newer than the answer.
 * @param isOlderKnown false while older ones come from the phone, where some may be that were deleted elsewhere.
 */
export function takeNewest(
  talk: Talk,
  page: readonly MessageInfo[],
  asked: readonly MessageInfo[],
  isOlderKnown = true,
): Talk {
  const { activeClientId, interruptedClientIds } = talk
  const find = (messages: readonly MessageInfo[], message: MessageInfo) => messages.find((one) => isSame(one, message))
  const hasEnded = (clientId: string | null | undefined) =>
    page.some(
      (one) =>
        (one.streamRequestId && one.streamRequestId === clientId) ||
        (one.clientId && one.clientId === clientId && one.messageStatus === 'send_failed'),
    )
  /** The server had it before it was asked: if the answer lacks it, it was deleted elsewhere. Replies get there as they end. */
  const wasThere = (message: MessageInfo) => {
    const before = find(asked, message)
    const isCutShort = interruptedClientIds.has(message.streamRequestId ?? '')
    return before !== undefined && before.id !== '' && !MessageInfo.isActiveStream(before) && !isCutShort
  }
  const isNewer = (message: MessageInfo) =>
    !find(page, message) && !(message.streamRequestId && hasEnded(message.streamRequestId)) && !wasThere(message)

  const oldest = page.at(-1)
  const end = oldest ? talk.messages.findIndex((one) => isSame(one, oldest)) : -1
  const newer = end < 0 ? talk.messages : talk.messages.slice(0, end)
  const older = end < 0 || !isOlderKnown ? [] : talk.messages.slice(end + 1)
  // What the learner has cut short stays as it was then.
  const settled = page.map((message) =>
    interruptedClientIds.has(message.streamRequestId ?? '') ? (find(talk.messages, message) ?? message) : message,
  )
  return {
    interruptedClientIds,
    activeClientId: hasEnded(activeClientId) ? undefined : activeClientId,
    messages: [...newer.filter(isNewer), ...settled, ...older],
  }
}

export const addOlder = (talk: Talk, page: readonly MessageInfo[]): Talk => ({
  ...talk,
  messages: [...talk.messages, ...page.filter((message) => !talk.messages.some((one) => isSame(one, message)))],
})

/** Takes from the phone what the server has never heard of, for it knows all the rest better. */
export function addUnsent(talk: Talk, rows: readonly MessageInfo[]): Talk {
  const unsent = rows.filter((row) => !row.id && !talk.messages.some((one) => isSame(one, row)))
  if (unsent.length === 0) return talk
  const messages = [...talk.messages, ...unsent].toSorted(
    (one, other) => Date.parse(other.sendTimeStr) - Date.parse(one.sendTimeStr),
  )
  return { ...talk, messages }
}

export const remove = (talk: Talk, message: MessageInfo): Talk =>
  without(
    talk,
    talk.messages.find((one) => isSame(one, message)),
  )
