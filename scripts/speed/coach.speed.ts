/*
 * Measures how soon a reply of the coach is seen and heard, and how smoothly a long one grows. The
 * test itself speaks for the model, so it decides when each piece is sent, and the delays count
 * from the arrival of the socket message in the page. Eight short replies come first, then a
 * single long one that is extended in several measured stretches.
 */
import { ask as send, signIn } from '../../backend/ask'
import { expect } from '../../e2e/fixture'
import { throughModel } from '../../e2e/throughModel'
import { test as base } from './fixture'

const test = base.extend(throughModel('chat'))

const paragraph = `## A walk\n\nWe went **out** early, and the road was quiet. [[Where were you?]] Nobody knew where it would end.\n\n- one thing that we saw\n- another one\n\n`

test('replies of the coach', async ({ page, model, backend, stopwatch }) => {
  // A server that has just started would speak its first sentence half a second late.
  await send(backend, 'POST', '/v2/tts/create', { form: { text: 'Good morning.' }, token: await signIn(backend) })
  // Has to be set before the page is opened, as it runs ahead of the app's own scripts.
  await page.addInitScript(() => localStorage.setItem('tts_auto_play_enabled', 'true'))
  await page.goto('/coach')
  await page.getByRole('button', { name: 'Start Conversation' }).click()
  const messages = page.getByRole('log').getByRole('listitem')
  await expect(messages).toHaveCount(1)
  const ask = async () => {
    // Done only when the model has one more answer to give, so that what is said next belongs to
    // this question.
    const { length } = model.answers
    await page.getByRole('textbox', { name: 'Send a message...' }).fill('Tell me something')
    await page.getByRole('button', { name: 'Send', exact: true }).click()
    await expect.poll(() => model.answers).toHaveLength(length + 1)
  }
  await page.waitForTimeout(3000)
  await stopwatch.slowDown()

  for (let round = 1; round <= 8; round++) {
    await ask()
    await page.waitForTimeout(500)
    // Differs in each round, so that an earlier reply still in the log can't be taken for this
    // one.
    const word = `Word${round}`
    // Not awaited yet: the page must be watching before the model speaks, and the pause below
    // gives it time to begin.
    const shown = page.evaluate(
      (word) =>
        new Promise<number>((done) => {
          // The count so far is the index of the next message: after seven, the time is taken from
          // `messages[7]`.
          const { length } = window.speed.messages
          const look = () => {
            if (document.querySelector('[role=log]')?.textContent?.includes(word))
              setTimeout(() => done(performance.now() - (window.speed.messages[length] ?? 0)))
            else requestAnimationFrame(look)
          }
          look()
        }),
      word,
    )
    await page.waitForTimeout(100)
    model.say(`${word} is `)
    stopwatch.note('first words on the screen (ms)', await shown, 50)

    const delay = page.evaluate(
      () =>
        new Promise<number>((done) => {
          const { length } = window.speed.messages
          const tell = () => done(performance.now() - (window.speed.messages[length] ?? 0))
          addEventListener('heard', tell, { once: true })
        }),
    )
    await page.waitForTimeout(50)
    // Brings the first full stop of the reply, so the time runs from when a whole sentence is
    // there.
    model.say(`the first thing I say in round ${round}. And`)
    stopwatch.note('first sentence is heard (ms)', await delay, 300)
    model.say(' that is all.')
    model.end()
    // The next round listens for whatever sounds first, so the rest of this reply should be over
    // by then.
    await page.waitForTimeout(2500)
  }

  await ask()
  const pieces = paragraph.repeat(60).split(/(?<= )/)
  for (let round = 0; round < 4; round++)
    await stopwatch.noteFrames('a reply of 2,000 words grows', async () => {
      // `splice` takes the pieces off the front, so each round lengthens the same reply where the
      // one before stopped.
      for (const piece of pieces.splice(0, 500)) {
        model.say(piece)
        await page.waitForTimeout(20)
      }
    })
  model.end()
})
