/*
 * Offers chat components with ready-made content, each as a function that renders it without
 * props. The sample messages are parsed once, when the module loads, and the handlers do nothing.
 */
import { parse } from 'valibot'
import { messageSchema } from '#/model/chat/MessageInfo'
import { ChatMessageItem } from './ChatMessageItem'
import { LoadingDots } from './LoadingDots'

const video = 'https://example.com/film.mp4'
/**
 * The position becomes the id, as a string from 0 to 4, which also serves as React key. An entry's
 * own fields are spread last and would win over the shared ones; parse throws on import if one
 * doesn't fit the schema.
 */
const messages = [
  { content: 'Last year I go to Chengdu.', fromUserId: 'me', messageStatus: 'send_failed' },
  {
    content:
      'I go to → **I went to**\n[What is it like?](sentence://tap?text=What+is+it+like%3F&translation=那里怎么样？)',
  },
  { messageType: 'voice', content: { duration: 12, url: 'https://example.com/voice.m4a' } },
  { messageType: 'video', content: { medias: [{ url: video }] } },
  { messageType: 'sticker', content: {} },
].map((message, at) => parse(messageSchema, { id: String(at), sendTimeStr: '2027-01-01T08:00:00Z', ...message }))

export const specimens = {
  ChatMessageItem: () => (
    <ol>
      {messages.map((message) => (
        <ChatMessageItem
          key={message.id}
          message={message}
          isOwn={message.fromUserId === 'me'}
          isCoach
          onMenu={() => {}}
          onSendAgain={() => {}}
        />
      ))}
    </ol>
  ),
  LoadingDots: () => <LoadingDots />,
}
