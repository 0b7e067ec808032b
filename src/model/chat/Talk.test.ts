import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { MessageInfo, messageSchema } from './MessageInfo'
import { ask, emptyTalk, fail, receive, type Talk, takeNewest } from './Talk'

const question = (clientId: string) =>
  parse(messageSchema, { clientId, fromUserId: 'me', toUserId: 'coach', content: clientId })
const reply = (to: string, content: string, fields: object = {}) =>
  parse(messageSchema, {
    message_id: `reply to ${to}`,
    streamRequestId: to,
    fromUserId: 'coach',
    toUserId: 'me',
    messageStatus: 'streaming',
    content,
    ...fields,
  })
const nameless = (content: string, fields: object = {}) =>
  reply('', content, { message_id: null, streamRequestId: null, ...fields })
const done = { messageStatus: 'done' }
const take = (talk: Talk, ...messages: readonly MessageInfo[]) =>
  messages.reduce((before, message) => receive(before, message, 'coach'), talk)
/** The oldest message first; "…" after what still grows. */
const shown = ({ messages }: Talk) =>
  messages
    .map((message) => MessageInfo.getText(message) + (MessageInfo.isActiveStream(message) ? '…' : ''))
    .toReversed()

test.each<[string, readonly MessageInfo[], string[]]>([
  ['in pieces', [reply('q', 'I '), reply('q', 'see'), reply('q', ''), reply('q', '', done)], ['I see']],
  ['with the whole text at the end', [reply('q', 'I s'), reply('q', 'I see.', done)], ['I see.']],
  ['at once', [reply('q', 'I see.', done)], ['I see.']],
  ['with a word twice', [reply('q', 'no '), reply('q', 'no '), reply('q', '', done)], ['no no ']],
  ['a piece again', [reply('q', 'no ', { offset: 0 }), reply('q', 'no ', { offset: 0 })], ['no …']],
  ['after a gap', [reply('q', 'I ', { offset: 0 }), reply('q', 'you', { offset: 6 })], ['I …']],
  ['all of it again', [reply('q', 'I ', { offset: 0 }), reply('q', 'I see', { offset: 0 })], ['I see…']],
  ['anew', [reply('q', 'I see'), reply('q', 'Oh', { message_id: 'other', offset: 0 })], ['Oh…']],
  ['after its end', [reply('q', 'I see.', done), reply('q', ' More'), reply('q', 'Else', done)], ['I see.']],
  ['empty', [reply('q', ''), reply('q', '', done)], []],
  ['with an end that has no id', [reply('q', 'I see'), reply('q', '', { ...done, message_id: null })], ['I see']],
  ['without any name', [nameless('I '), nameless('see'), nameless('', done)], ['I see']],
  ['with an end without any name', [reply('q', 'I see'), nameless('', done)], ['I see']],
])('a reply that comes %s', (_, pieces, texts) => {
  expect(shown(take(ask(emptyTalk, question('q')), ...pieces))).toEqual(['q', ...texts])
})

test('the next question ends a reply for good', () => {
  let talk = take(ask(emptyTalk, question('one')), reply('one', 'Well, '))
  talk = take(
    ask(talk, question('two')),
    reply('one', 'then'),
    reply('two', 'Yes.', done),
    reply('one', 'Well, then', done),
  )
  expect(shown(talk)).toEqual(['one', 'Well,...', 'two', 'Yes.'])
  expect(talk.activeClientId).toBeUndefined()
})

test('a question that nobody could answer is asked again', () => {
  let talk = fail(take(ask(emptyTalk, question('q')), reply('q', 'I th')), 'q')
  expect(talk.messages).toMatchObject([{ content: 'q', messageStatus: 'send_failed' }])
  talk = take(ask(talk, question('q')), reply('q', 'I think so.', { ...done, message_id: 'other' }))
  expect(shown(talk)).toEqual(['q', 'I think so.'])
})

test('the list of the server joins what is there, and what came while it was on its way', () => {
  const sent = (clientId: string) => ({ ...question(clientId), id: `id of ${clientId}` })
  const asked = [question('written offline'), sent('deleted elsewhere'), sent('two'), sent('one')]
  const talk = take({ ...emptyTalk, messages: asked }, reply('new', 'Now', { streamRequestId: null, ...done }))
  const page = [reply('two', 'Two.', done), sent('two')]
  expect(shown(takeNewest(talk, page, asked))).toEqual(['one', 'two', 'Two.', 'written offline', 'Now'])
  expect(shown(takeNewest(talk, page, asked, false))).toEqual(['two', 'Two.', 'written offline', 'Now'])
})

test('a list that left the server before a message got there, or before its reply ended, takes neither away', () => {
  const asked = take(ask(emptyTalk, question('one')), reply('one', 'I '))
  const written = ask(asked, question('written offline'))
  const settled = take(
    written,
    reply('one', 'I see.', done),
    { ...question('written offline'), id: 'id of the server' },
    reply('written offline', 'Welcome back.', done),
  )
  const all = ['one', 'I...', 'written offline', 'Welcome back.']
  expect(shown(takeNewest(settled, [], written.messages))).toEqual(all)
})
