import { type InferOutput, nullish, pipe, string, transform, unknown } from 'valibot'
import { isJsonObject, parseJson } from '#/base/json'
import { maybe, record, textForm, wholeNumberForm } from '#/base/schema'

const text = pipe(
  textForm,
  transform((value) => value ?? ''),
)

const plainTypes = ['text', 'event']

/**
 * How far a message has come: "send_…" for the learner's own, all others for what arrives. A reply that comes in pieces is
 * "streaming" until the last one says "done".
 */
type MessageStatus =
  | 'send_draft' // written without a network: it waits
  | 'send_going'
  | 'send_succeed'
  | 'send_failed'
  | 'receive_draft'
  | 'receive_going'
  | 'receive_succeed'
  | 'receive_failed'
  | 'streaming'
  | 'done'

/** One message of a chat, as the socket, the server's lists and the phone's own table have it. */
export type MessageInfo = InferOutput<typeof messageSchema>
export const messageSchema = pipe(
  record({
    message_id: textForm,
    id: textForm,
    /** The one that the app gave a message before the server knew it. */
    clientId: text,
    fromUserId: text,
    toUserId: text,
    /** "text", "voice", "photo", "video", "document", "event" or what a later version knows. */
    messageType: nullish(string(), 'text'),
    /** A text; a record where something is to be heard or seen. */
    content: maybe(unknown()),
    sendTimeStr: text,
    /** Tells the topics of a dialogue apart. */
    functionId: textForm,
    messageStatus: pipe(
      nullish(string(), 'receive_draft'),
      transform((status) => status as MessageStatus),
    ),
    /** The client id of the question that a reply answers. */
    streamRequestId: textForm,
    /** How much of the reply came before this piece. */
    offset: wholeNumberForm,
  }),
  transform(({ message_id, id, content, ...message }) => {
    const isCoded = typeof content === 'string' && !plainTypes.includes(message.messageType)
    return { ...message, id: message_id || id || '', content: isCoded ? (parseJson(content) ?? content) : content }
  }),
)

export const MessageInfo = {
  /** Empty for what is to be heard or seen. */
  getText: ({ messageType, content }: MessageInfo): string =>
    plainTypes.includes(messageType) && content !== null && !isJsonObject(content) ? String(content) : '',

  /** More of it is on its way. */
  isActiveStream: ({ messageStatus }: MessageInfo): boolean =>
    messageStatus === 'receive_going' || messageStatus === 'streaming',

  /** Stays the same from the first moment on, unlike the server's id. */
  keyOf: ({ clientId, streamRequestId, id }: MessageInfo): string =>
    clientId || (streamRequestId ? `reply ${streamRequestId}` : id),
}
