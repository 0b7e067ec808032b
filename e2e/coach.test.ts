/*
 * Plays a learner's conversation with the coach in a real browser, from the greeting to deleting
 * the history. The tests declared with `base` expect fixed replies, while those declared with
 * `test` take a `model` whose answer they write piece by piece. Control passes back and forth: a
 * message is sent, the test waits until `model.answers` has grown, and only then does it let the
 * model speak, fail or end. The later tests cut the connection at chosen moments and check that
 * the list of messages still comes out complete and in order.
 */
import type { Page } from '@playwright/test'
import { test as base, checkAccessibility, expect } from './fixture'
import { throughModel } from './throughModel'

/** With a coach that answers through a model. */
const test = base.extend(throughModel('chat'))

/**
 * Both sides of the conversation are items of the same list, so every count below includes the
 * greeting, the learner's messages and the replies.
 */
const messages = (page: Page) => page.getByRole('log').getByRole('listitem')

/**
 * Waits for the greeting, so that a test starts from exactly one message and whatever comes last
 * afterwards belongs to the test itself.
 */
async function meetCoach(page: Page) {
  await page.goto('/coach')
  await page.getByRole('button', { name: 'Start Conversation' }).click()
  await expect(messages(page)).toHaveCount(1)
}

async function say(page: Page, text: string) {
  await page.getByRole('textbox', { name: 'Send a message...' }).fill(text)
  await page.getByRole('button', { name: 'Send', exact: true }).click()
}

base('the coach of home says what it cannot do, and its sentences and words can be looked at', async ({ page }) => {
  await page.goto('/home')
  await page.getByRole('button', { name: /^Hi, I'm your AI speaking coach/ }).click()
  await expect(page.getByRole('heading', { name: 'Speaking Practice' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Start Conversation' }).click()
  await expect(messages(page)).toContainText('你好！')

  await say(page, 'Hello')
  await messages(page).getByRole('button', { name: 'How are you today?' }).click()
  const sentence = page.getByRole('dialog', { name: 'How are you today?' })
  await expect(sentence).toContainText('你今天怎么样？')
  await sentence.getByRole('button', { name: 'Add to favorites' }).click()
  await messages(page).getByRole('button', { name: 'tired', exact: true }).click()
  await expect(page.getByRole('dialog', { name: 'tired' })).toContainText('疲倦')
  await page.keyboard.press('Escape')

  await say(page, 'Last year I go to Chengdu.')
  await expect(messages(page).last()).toContainText('I went to：说过去的事，动词用过去式。')
  await expect(messages(page).last()).toContainText('What is Chengdu like')
  await checkAccessibility(page)

  const choose = async (name: string) => {
    await page.getByRole('banner').getByRole('button', { name: 'More' }).last().click()
    await page.getByRole('menuitem', { name }).click()
  }
  await choose('Speaking Practice')
  await expect(page.getByRole('button', { name: 'Save Information' })).toBeVisible()
  await choose('Delete chat history')
  await page.getByRole('button', { name: 'DELETE' }).click()
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).last().click()
  // Zero means that the greeting is gone too, not just what was said after it.
  await expect(messages(page)).toHaveCount(0)
})

base('a conversation that is opened by its address begins with meeting the coach', async ({ page }) => {
  await page.goto('/coach/chat')
  await page.getByRole('button', { name: 'Start Conversation' }).click()
  await expect(messages(page)).toContainText('你好！')
})

test('a second question ends the first reply, and a model that fails can be asked again', { tag: '@oldest' }, async ({
  page,
  backend,
  model,
  shownTexts,
}) => {
  // Has to be in place before the first page opens, since an init script runs ahead of the page's
  // own code. The checks of what is read aloud further down rely on it.
  await page.addInitScript(() => localStorage.setItem('tts_auto_play_enabled', 'true'))
  await meetCoach(page)
  await say(page, 'One')
  await expect.poll(() => model.answers).toHaveLength(1)
  await expect(page.getByRole('status', { name: 'Loading...' })).toBeVisible()
  model.say('First I ')
  await expect(messages(page).last()).toContainText('First I')
  model.say('think')
  await expect(messages(page).last()).toContainText('First I think')

  // The first reply was never ended by the model, so this question arrives while it is still being
  // written. What had come of it stays in the list, closed with "...".
  await say(page, 'Two')
  await expect.poll(() => model.answers).toHaveLength(2)
  model.say('Second')
  await expect(messages(page)).toContainText([/^你好/, /^One/, /^First I think\.\.\./, /^Two/, /^Second/])

  // Of the five messages the begun reply "Second" disappears, and the question "Two" stays as the
  // fourth, with the mark for asking again.
  model.fail()
  await expect.poll(() => shownTexts).toContain('The coach can’t answer right now. Tap the red mark to ask again.')
  await expect(messages(page)).toHaveCount(4)
  await page.getByRole('button', { name: 'Send again' }).click()
  await expect.poll(() => model.answers).toHaveLength(3)
  model.say('Second answer. It goes')
  // Joins the bodies of all requests so far, so it does not matter which of them carries the
  // sentence.
  const spoken = () => JSON.stringify(backend.received('/v1/tts/stream/prepare').map(({ body }) => body))
  await expect.poll(spoken).toContain('Second answer.') // read aloud before the next one is whole
  model.say(' on.')
  model.end()
  await expect(messages(page)).toContainText([/^你好/, /^One/, /^First I think\.\.\./, /^Two/, /^Second answer\./])
})

test('a reply that the network cuts off is there as a whole, and what was written meanwhile arrives once', async ({
  page,
  context,
  backend,
  model,
}) => {
  await meetCoach(page)
  await say(page, 'Hello')
  await expect.poll(() => model.answers).toHaveLength(1)
  model.say('It was ')
  await expect(messages(page).last()).toContainText('It was')
  // Going offline and dropping the open sockets belong together: the rest of the reply must not
  // get through on a connection that already stands. The model finishes before the network is
  // back, so the page has to catch up on "a dark night." afterwards.
  await context.setOffline(true)
  backend.dropSockets()
  model.say('a dark night.')
  model.end()
  await context.setOffline(false)
  await expect(messages(page).last()).toContainText('It was a dark night.')

  await context.setOffline(true)
  backend.dropSockets()
  await say(page, 'Written in a tunnel')
  await expect(messages(page).last()).toContainText('Written in a tunnel')
  await context.setOffline(false)
  // One answer was for "Hello", the second is for the message from the tunnel. It is asked for
  // without the learner sending anything again.
  await expect.poll(() => model.answers).toHaveLength(2)
  model.say('I see.')
  model.end()
  const all = [/^你好/, /^Hello/, /^It was a dark night\./, /^Written in a tunnel/, /^I see\./]
  await expect(messages(page)).toContainText(all)
  // After a reload nothing is left of the page's memory, so the same five messages have to come
  // from what was stored.
  await page.reload()
  await expect(messages(page)).toContainText(all)
  // A list of expected texts also matches when there are further messages in between. Only the
  // count shows that nothing arrived twice.
  await expect(messages(page)).toHaveCount(5)
})

test('the first message of all arrives, also when the learner leaves the chat before anything got through', async ({
  page,
  backend,
  model,
}) => {
  let isInTunnel = true
  // The variable is read anew for each socket, so changing it later lets new connections through
  // without another route. The route must stand before the page opens, as it only catches sockets
  // created after it.
  await page.routeWebSocket(/./, (socket) => void (isInTunnel ? socket.close() : socket.connectToServer()))
  const leaveTunnel = backend.behave('/v1/im/*', { breakAfter: 0 })
  await page.goto('/coach/chat')
  await say(page, 'Is anybody there?')
  await expect(messages(page)).toContainText(['Is anybody there?'])
  // Opens a whole new page while the tunnel still lasts, so the message can't survive in the
  // memory of the chat. It has to be kept elsewhere and sent from a page that is not the chat.
  await page.goto('/home/mine')
  isInTunnel = false
  leaveTunnel()
  await page.reload()
  await expect.poll(() => model.answers).toHaveLength(1)
})
