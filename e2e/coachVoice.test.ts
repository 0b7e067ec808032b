/*
 * Talks with the coach by voice, with a simulated microphone whose loudness the tests control. An
 * oscillator stands for all sound in the room, and its level follows the louder of the learner and
 * the phone's own playback. One test holds the button to record and slides away to cancel, the
 * other uses phone mode, where silence ends a message. Recordings reach the model as sound, and
 * `model.hear` gives the words that it is to have understood.
 */
import type { Page } from '@playwright/test'
import { test as base, checkAccessibility, expect, openAsDeveloper } from './fixture'
import { throughModel } from './throughModel'

declare global {
  interface Window {
    /** Whether the learner speaks. */
    speak(isSpeaking: boolean): void
    /** How many sounds the phone has played to their ends. */
    soundsHeard: number
  }
}

/** With a coach that hears. The phone's microphone hears its own loudspeaker too, a little quieter. */
const test = base.extend(throughModel('hearing')).extend({
  // The script is installed before the test gets the page, so it is there from the first address
  // on. It runs again in each new document, which sets the levels and the count of sounds back to
  // their start.
  page: async ({ page }, use) => {
    await page.addInitScript(() => {
      const silenceDb = -60
      const levelsDb = { learner: silenceDb, phone: silenceDb }
      let room: GainNode | undefined
      // Keeps the levels even while there is no microphone yet. Only the louder one counts, turned
      // from decibels into a factor: -10 dB gives about 0.32, -25 dB about 0.056 and -60 dB 0.001.
      const change = (levels: Partial<typeof levelsDb>) => {
        Object.assign(levelsDb, levels)
        if (room) room.gain.value = 10 ** (Math.max(levelsDb.learner, levelsDb.phone) / 20)
      }
      navigator.mediaDevices.getUserMedia = async () => {
        const context = new AudioContext()
        const voice = new OscillatorNode(context)
        room = new GainNode(context)
        // Applies the levels that were set before the microphone was opened. Without it the new
        // node would start at its default gain of 1, far louder than any speaker here.
        change({})
        const microphone = new MediaStreamAudioDestinationNode(context)
        voice.connect(room).connect(microphone)
        voice.start()
        return microphone.stream
      }
      window.speak = (isSpeaking) => change({ learner: isSpeaking ? -10 : silenceDb })
      window.soundsHeard = 0
      const play = HTMLMediaElement.prototype.play
      HTMLMediaElement.prototype.play = function () {
        this.addEventListener('playing', () => change({ phone: -25 }))
        // A sound that reaches its end fires "pause" as well, so the room falls silent after it
        // too.
        this.addEventListener('pause', () => change({ phone: silenceDb }))
        this.addEventListener('ended', () => window.soundsHeard++)
        return play.call(this)
      }
    })
    await use(page)
  },
})

const messages = (page: Page) => page.getByRole('log').getByRole('listitem')
/**
 * A recording is recognised by its label, a number followed only by signs, such as 2''. Text
 * messages and their words don't match.
 */
const recordings = (page: Page) => messages(page).getByRole('button', { name: /^\d+\W+$/ })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function meetCoach(page: Page) {
  await page.goto('/coach')
  await button(page, 'Start Conversation').click()
  await expect(messages(page)).toHaveCount(1)
}

test('a learner holds a button to talk with the coach, and hears the answer', async ({
  page,
  backend,
  model,
  shownTexts,
}) => {
  await meetCoach(page)
  await button(page, 'Voice input').click()
  await checkAccessibility(page)
  // The place is measured once, before the button is held, because its name changes while it is
  // pressed.
  const { x = 0, y = 0, width = 0 } = (await button(page, 'Hold to record').boundingBox()) ?? {}
  const hold = async () => {
    await page.mouse.move(x + width / 2, y + 10)
    await page.mouse.down()
    await expect(button(page, 'Release to stop')).toBeVisible()
  }
  await hold()
  await page.waitForTimeout(2100) // what takes time is the speaking itself
  await page.mouse.up()
  // Just over two seconds were spoken, and the label may show them rounded either way.
  await expect(recordings(page)).toHaveText(/[23]''$/)
  await expect.poll(() => model.answers).toHaveLength(1)
  await page.getByRole('banner').getByRole('button', { name: 'More' }).click() // a menu is no reason to fall silent
  model.hear('Last year I go to Chengdu.')
  const spoken = () => JSON.stringify(backend.received('/v1/tts/stream/prepare').map(({ body }) => body))
  await expect.poll(spoken).toContain('What is Chengdu like')
  await page.keyboard.press('Escape')
  await expect(messages(page).last()).toContainText('What is Chengdu like')

  await hold()
  // Sliding 60 pixels above the upper edge while still pressing turns the release into a
  // cancellation.
  await page.mouse.move(x + width / 2, y - 60)
  await expect(button(page, 'Release to cancel')).toBeVisible()
  await page.mouse.up()
  await expect.poll(() => shownTexts).toContain('Recording cancelled')
  await page.reload()
  // Only the first recording is there after a reload, so the cancelled one was not stored either.
  await expect(recordings(page)).toHaveCount(1)
  await recordings(page).click()
  await expect(recordings(page).locator('[data-state]')).toHaveAttribute('data-state', 'playing')
})

test('a learner just talks: each thing that is said is a message, and what the coach says is none', async ({
  page,
  model,
}) => {
  await openAsDeveloper(page, '/home')
  await meetCoach(page)
  await button(page, 'Voice input').click()
  await page.getByRole('switch', { name: 'Phone' }).click()
  for (const count of [1, 2]) {
    await expect(page.getByText('Phone mode listening').first()).toBeVisible()
    await page.evaluate(() => window.speak(true))
    await expect(page.getByText('Speaking... release is automatic').first()).toBeVisible()
    // The drop from -10 to -60 dB is the only sign that the learner has finished; no button is
    // pressed in this mode.
    await page.evaluate(() => window.speak(false))
    await expect(recordings(page)).toHaveCount(count)
    await expect.poll(() => model.answers).toHaveLength(count)
    model.hear('Last year I go to Chengdu.')
    await expect.poll(() => page.evaluate(() => window.soundsHeard)).toBeGreaterThan(0)
    // The greeting plus a recording and a reply for each round: three messages, then five. Were
    // the coach's voice at -25 dB taken for the learner's, there would be more.
    await expect(messages(page)).toHaveCount(1 + 2 * count)
  }
})
