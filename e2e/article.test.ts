/*
 * Checks how an article is read and heard by tap, long press, swipe, circling finger, the phone's
 * controls and the clock. Many tests use the article of `openLong`, whose sentences start at
 * multiples of five seconds, so that a place in the text can be reckoned from a time. `pause`
 * comes before `timeOf` where exact seconds matter, because a running voice would change them.
 * `listenToText` has to be called when the article is on the page, before the words in question
 * are heard.
 */
import type { Page } from '@playwright/test'
import { published } from '../backend/articles/published'
import { ask, signIn } from '../backend/ask'
import { Finger, middleOf } from './finger'
import { checkAccessibility, expect, test } from './fixture'
import { serveArticle } from './serveArticle'

const kite = [...published.values()].find(({ title }) => title === 'The Red Kite')
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const dialog = (page: Page) => page.getByRole('dialog')
/**
 * Counts from 1, as the tests do, while `data-sentence` counts from 0.
 */
const sentence = (page: Page, number: number) => page.locator('[data-sentence]').nth(number - 1)
const green = (page: Page, number: number) => sentence(page, number).locator('[data-heard]')

/** Has the article be as long as that, with a sentence of two words in every five seconds, and opens it. */
async function openLong(page: Page, seconds: number) {
  // 300 seconds give 60 sentences. Sentence 25 has index 24 and starts at 24 * 5 = 120 seconds;
  // its first word lasts from 120 to 122, its number from 122.5 to 124.5, and half a second of
  // silence follows.
  const sentences = Array.from({ length: seconds / 5 }, (_, index) => {
    const [start, startIndex] = [index * 5, index * 20]
    const part = (part: string, at: number) => ({ part, startIndex, endIndex: startIndex, start: at, end: at + 2 })
    const text = `Line ${index + 1}`
    const parts = [part('Line ', start), part(`${index + 1}`, start + 2.5)]
    return { sentence: text, translation: '', start, end: start + 4.5, startIndex, endIndex: startIndex, parts }
  })
  await serveArticle(page, sentences, seconds)
  await page.goto(`/article?id=${kite?.id}`)
  await expect(button(page, 'Pause')).toBeVisible()
  await sentence(page, 1).hover({ trial: true }) // the page has come in: until then, it feels no finger
}

const pause = async (page: Page) => {
  await button(page, 'Pause').click()
  await expect(button(page, 'Play')).toBeVisible()
}

/** The voice takes the text along, and with it the row that a finger is about to touch, unless the learner has just scrolled. */
async function readElsewhere(page: Page) {
  // The wheel turns whatever lies under the mouse, so the mouse has to be over the text first. One
  // pixel counts as scrolling and hardly moves the row.
  await sentence(page, 2).hover()
  await page.mouse.wheel(0, 1)
}

/** The numbers of the sentences whose words have turned green, in their order. What comes and goes can't be missed here. */
async function listenToText(page: Page) {
  await page.evaluate(() => {
    const heard: number[] = []
    Object.assign(window, { heard })
    // A page left behind may still be in the document, but inert; its list is passed over.
    const sentences = document.querySelector('main:not([inert] *) ol') as Element
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        const row = (target as Element).closest<HTMLElement>('[data-sentence]')
        const number = Number(row?.dataset.sentence) + 1
        // The observer also reports when the attribute is taken away, and `matches` leaves those
        // changes out. Several words of one sentence in a row add its number once, but a sentence
        // heard again after another is added again.
        if ((target as Element).matches('[data-heard]') && heard.at(-1) !== number) heard.push(number)
      }
    }).observe(sentences, { subtree: true, attributeFilter: ['data-heard'] })
  })
  // Gives back a function that fetches the list as it stands at that moment. The list lives in the
  // window, so loading the page anew would lose it.
  return () => page.evaluate(() => (window as unknown as { heard: number[] }).heard)
}

test('the button says that the sound is on its way', async ({ page }) => {
  let arrive = () => {}
  // The function given to a promise runs at once, so `arrive` already releases the sound by the
  // time the route is set up.
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve
  })
  await page.route('**/assets-host/articles/**.mp3', async (route) => {
    await arrival
    await route.fallback()
  })
  await page.goto(`/article?id=${kite?.id}`)
  await expect(button(page, 'Pause')).toHaveAttribute('aria-busy', 'true')
  arrive()
  await expect(button(page, 'Pause')).toHaveAttribute('aria-busy', 'false')
})

test('the text follows the voice from where it is tapped, and a word is explained in silence', {
  tag: '@oldest',
}, async ({ page, backend }) => {
  await backend.seed()
  const token = await signIn(backend)
  await ask(backend, 'POST', '/v1/user/vocabulary/save', { form: { level: 'A1' }, token })
  // This runs before the page's own scripts at every load, so the tip counts as not yet dismissed
  // when the article opens.
  await page.addInitScript(() => {
    localStorage.removeItem('operation_tip_article_fullscreen_seek_never_show_v1')
    localStorage.LearningPlayerSettings = '{"isRepeatPlay":true}' // so it is heard however long this test takes
  })
  await page.goto('/articles')
  await page.getByRole('listitem').filter({ hasText: 'The Red Kite' }).getByRole('button').first().click()
  await expect(dialog(page).getByRole('heading', { name: 'Operation Tip' })).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'Got it').click()
  await expect(page.getByRole('heading', { name: 'The Red Kite' })).toBeVisible()
  await expect(page.getByText(/^\d\d \w{3}\. \d{4}$/)).toBeVisible()
  await expect(page.getByText('Long press word to lookup; Double tap sentence to favorite')).toBeVisible()
  const heard = await listenToText(page)
  await checkAccessibility(page)
  await expect.poll(heard).toContain(1)

  const finger = await Finger.on(page)
  // Remembers how much was heard before the tap. Only what comes later is searched for 3 followed
  // by 4, and a last number from the old place may still stand in front, as in 1,3,4.
  const { length } = await heard()
  await readElsewhere(page)
  await finger.tap(sentence(page, 3).getByText('runs'))
  await expect.poll(async () => (await heard()).slice(length).join()).toMatch(/3,4/)

  await readElsewhere(page)
  // The finger stays down until the word's sheet is there, which makes this a long press and not a
  // tap that would move the voice.
  await finger.down(await middleOf(sentence(page, 2).getByText('strong')))
  await expect(dialog(page)).toContainText('strong')
  await finger.up()
  await expect(button(page, 'Play')).toHaveCount(1) // behind the sheet
  await page.goBack()
  await expect(button(page, 'Pause')).toBeVisible()
})

test('a learner who reads elsewhere is brought back to the voice', async ({ page }) => {
  // The clock has to be in place before the page loads, or the page's timers would run on real
  // time and `fastForward` would not reach them.
  await page.clock.install()
  await page.addInitScript(() => {
    const keys: Record<string, unknown> = {}
    Object.assign(window, { keys })
    // The handlers are kept in the window instead of being given to the browser, so that the test
    // can call one as the phone would.
    MediaSession.prototype.setActionHandler = (key, handler) => {
      keys[key] = handler
    }
  })
  await openLong(page, 300)
  const back = button(page, 'Back to the current sentence')
  await expect(back).toBeHidden()
  const finger = await Finger.on(page)
  await finger.drag({ x: 200, y: 700 }, { x: 205, y: 60 })
  await finger.up()
  await expect(back).toBeVisible()
  await expect(sentence(page, 1)).not.toBeInViewport()
  await expect(button(page, 'Pause')).toBeVisible() // it was no tap
  await page.clock.fastForward(10_000)
  await expect(sentence(page, 1)).toBeInViewport()
  await expect(back).toBeHidden()

  await finger.drag({ x: 200, y: 700 }, { x: 205, y: 60 })
  await finger.up()
  await expect(back).toBeVisible()
  // This time no ten seconds pass: the seek itself has to bring the text back. Second 2 lies in
  // sentence 1, which lasts from 0 to 4.5.
  await page.evaluate(() => (window as unknown as Keys).keys.seekto?.({ action: 'seekto', seekTime: 2 }))
  await expect(sentence(page, 1)).toBeInViewport()
})

/** What the phone's own controls do. */
interface Keys {
  readonly keys: Record<string, MediaSessionActionHandler>
}

test('a finger that circles around the play button goes through the article', async ({ page }) => {
  await openLong(page, 90)
  await pause(page)
  const finger = await Finger.on(page)
  const { x, y } = await middleOf(button(page, 'Play'))
  const start = (await timeOf(page)) ?? 0
  // 25 points make 24 steps of 15 degrees, one full turn at 40 pixels from the middle. As y grows
  // downwards, the finger goes clockwise. One turn is worth 30 seconds, and the 90 seconds of the
  // article leave room for it.
  const around = Array.from({ length: 25 }, (_, step) => {
    const angle = (step / 24) * 2 * Math.PI
    return { x: x + 40 * Math.cos(angle), y: y + 40 * Math.sin(angle) }
  })
  await finger.draw(around)
  await expect.poll(() => timeOf(page)).toBe(start + 30)
  await finger.up()
  await expect(button(page, 'Play')).toBeVisible()
  expect(await timeOf(page)).toBe(start + 30)

  await button(page, 'Set').click()
  await expect(dialog(page).getByRole('heading', { name: 'Settings', exact: true })).toBeVisible()
  for (const tick of ['0.6x', '1x', '2x'])
    await expect(dialog(page).getByText(tick, { exact: true }).first()).toBeVisible()
  const speed = dialog(page).getByRole('slider', { name: 'Speed' })
  await speed.press('ArrowRight')
  await speed.press('ArrowRight')
  await expect(speed).toHaveAttribute('aria-valuetext', '1.5x')
  await checkAccessibility(page)
  await page.goBack()
  await expect(dialog(page)).toHaveCount(0)
  await button(page, 'Play').click()
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.playbackState)).toBe('playing')
})

/** The whole seconds below the play button. */
const timeOf = async (page: Page) => {
  const text = (await page.getByRole('main').textContent()) ?? ''
  // "01:05/05:00" gives 1 * 60 + 5 = 65. While no such text is on the page the result is
  // undefined, so that a poll keeps waiting.
  const [, minutes, seconds] = /(\d\d):(\d\d)\/\d\d:/.exec(text) ?? []
  return minutes === undefined ? undefined : Number(minutes) * 60 + Number(seconds)
}

test('a swipe goes through the article, too, and neither taps nor scrolls', async ({ page }) => {
  await openLong(page, 300)
  await pause(page)
  const finger = await Finger.on(page)
  await finger.tap(sentence(page, 25)) // at 2:00
  // A green word shows that the voice has arrived at the tapped sentence. The tap has also started
  // it again, hence the second pause before the time is read.
  await expect(green(page, 25)).not.toHaveCount(0)
  await pause(page)
  const start = (await timeOf(page)) ?? 0
  const top = () => page.evaluate(() => document.querySelector('[data-sentence]')?.getBoundingClientRect().top)
  let before = await top()
  await expect // the text has come to rest
    .poll(async () => {
      const last = before
      before = await top()
      return before === last
    })
    .toBe(true)
  await finger.drag({ x: 100, y: 400 }, { x: 295, y: 410 })
  // 195 pixels to the right are worth 50 seconds here. From 121 that leads to 171, shown as 2:51,
  // since 121 + 50 - 120 = 51. This reckoning holds for a start from 120 to 129; later ones would
  // pass the full minute.
  await expect(page.locator('output')).toHaveText(`2:${start + 50 - 120} / 5:00`)
  expect(await top()).toBe(before)
  await finger.up()
  await expect.poll(() => timeOf(page)).toBe(start + 50)
  await expect(page.locator('[data-sentence][aria-current="true"]')).toHaveText(/^Line 3[5-7]$/)
  await expect(button(page, 'Play')).toBeVisible()

  // Two pulls downwards of 600 pixels each bring the text back towards its beginning, until the
  // current sentence is out of sight. The next swipe has to count from the voice's place and bring
  // the text there.
  for (const _ of 'ab') {
    await finger.drag({ x: 200, y: 150 }, { x: 205, y: 750 }) // to read elsewhere
    await finger.up()
  }
  await expect(page.locator('[data-sentence][aria-current="true"]')).not.toBeInViewport()
  await finger.drag({ x: 100, y: 400 }, { x: 295, y: 410 })
  await finger.up()
  await expect(page.locator('[data-sentence][aria-current="true"]')).toHaveText(/^Line 4[5-7]$/)
  await expect(page.locator('[data-sentence][aria-current="true"]')).toBeInViewport()
  await expect.poll(() => timeOf(page)).toBe(start + 100)
  await page.getByRole('slider', { name: 'Playback progress' }).press('ArrowRight')
  await expect.poll(() => timeOf(page)).toBe(start + 105)
})

test('two taps keep a sentence, and a long press beside its words offers more', async ({ page, shownTexts }) => {
  await openLong(page, 90)
  await pause(page)
  const finger = await Finger.on(page)
  const line = sentence(page, 4)
  await finger.tapTwice(line.getByText('Line'))
  await expect(line.getByRole('button', { name: 'Favorite', pressed: true })).toBeVisible()
  await expect.poll(() => shownTexts).toContain('Added to Sentence Library')
  // Two taps must not also act as one: no word of the sentence is green, so the voice was not sent
  // there.
  expect(await green(page, 4).count()).toBe(0)

  const { x = 0, y = 0, width = 0, height = 0 } = (await line.boundingBox()) ?? {}
  // The words are short and stand on the left, so 40 pixels from the right edge the finger meets
  // the row but no word. That opens the sheet of the sentence instead of that of a word.
  await finger.down({ x: x + width - 40, y: y + height / 2 })
  await expect(dialog(page)).toContainText('Line 4')
  await finger.up()
  await button(page, 'Unfavorite').click()
  await expect(line.getByRole('button', { name: 'Favorite' })).toHaveCount(0)
})

test('the minutes on the page count as study', async ({ page, backend }) => {
  await page.clock.install()
  await openLong(page, 300)
  // Four minutes pass at once on the page's clock. They are expected at the backend as one session
  // after the learner has gone back, and only then is the total looked up.
  await page.clock.fastForward(4 * 60_000)
  await page.goBack()
  await expect.poll(() => backend.received('POST /v1/study/session').length).toBe(1)
  await page.goto('/home/mine')
  await expect(page.getByRole('button', { name: 'Today Study Time' })).toContainText('4 minutes')
})
