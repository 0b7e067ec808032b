/*
 * Measures an article page on a slowed thread while its voice plays. One test serves a made-up
 * article of many short sentences and watches the frames until after the end; the other plays a
 * published article and compares the position of the sound with the start of each newly marked
 * word. Both pick the voice as the first heard sound that doesn't loop, so `expectVoice` has to
 * come before.
 */
import type { Page } from '@playwright/test'
import { published } from '../../backend/articles/published'
import { expect } from '../../e2e/fixture'
import { serveArticle } from '../../e2e/serveArticle'
import { test } from './fixture'

const find = (title: string) => [...published.values()].find((article) => article.title === title)?.id

const text = 'Then the wind took the kite, and the girl ran after it.'
/**
 * Splits behind each space, which stays with its word, so that the parts joined together are the
 * sentence again.
 */
const words = text.split(/(?<= )/)
/** Before the first sentence, for the page to come to rest. */
const silence = 5

/** Has the article be that many sentences of so many seconds each. */
async function lengthen(page: Page, count: number, seconds: number) {
  // With 0.4 seconds each, the sentence at index 10 starts at 5 + 10 × 0.4 = 9 seconds and ends at
  // 9.38.
  const sentences = Array.from({ length: count }, (_, index) => {
    const start = silence + index * seconds
    return {
      sentence: text,
      translation: '然后风把风筝带走了，女孩追了上去。',
      start,
      end: start + seconds * 0.95,
      startIndex: 0,
      endIndex: 0,
      parts: words.map((part, at) => {
        // The twelve words share the first 90% of the sentence: at 0.4 seconds they begin 0.03
        // seconds apart, the last one 0.33 seconds after the start.
        const begins = start + (at * seconds * 0.9) / words.length
        return { part, startIndex: 0, endIndex: 0, start: begins, end: begins + 0.01 }
      }),
    }
  })
  await serveArticle(page, sentences, silence + count * seconds)
}

/** The article says that it plays while its sound is still on its way. */
async function expectVoice(page: Page) {
  await expect(page.getByRole('button', { name: 'Pause' })).toBeVisible()
  await page.waitForFunction(() => window.speed.heard.some(({ audio }) => !audio.loop))
}

test('300 sentences scroll along with the voice', async ({ page, stopwatch }) => {
  await lengthen(page, 300, 0.4)
  await page.goto(`/article?id=${find('The Red Kite')}`)
  await expectVoice(page)
  await stopwatch.slowDown()
  await page.waitForTimeout(2000)
  await stopwatch.noteFrames('300 sentences', () =>
    page.evaluate(async () => {
      const { audio } = window.speed.heard.find(({ audio }) => !audio.loop) ?? {}
      // The voice must still be playing here, since an end that has already passed would never be
      // told. 300 sentences last 125 seconds, which leaves time enough.
      await new Promise((done) => audio?.addEventListener('ended', done))
      await new Promise((done) => setTimeout(done, 4000)) // the text goes back to its beginning, and the play counts
    }),
  )
})

test('the word that is green is the one that is heard', async ({ page, stopwatch }) => {
  // Waits from before the page is opened, or the answer could be missed.
  const texts = page.waitForResponse('**/assets-host/articles/**.json')
  await page.goto(`/article?id=${find('The Wrong Train')}`)
  const sentences: { parts: { start: number }[] }[] = await (await fetch((await texts).url())).json()
  const starts = sentences.map(({ parts }) => parts.map(({ start }) => start * 1000))
  await expectVoice(page)
  await stopwatch.slowDown()
  const differences = await page.evaluate(
    (starts) =>
      new Promise<number[]>((done) => {
        const differences: number[] = []
        const { audio } = window.speed.heard.find(({ audio }) => !audio.loop) ?? {}
        if (!audio) throw new Error('Nothing is heard')
        audio.addEventListener('ended', () => done(differences))
        let before = ''
        const look = () => {
          const words = document.querySelectorAll('[aria-current=true] [data-heard]')
          // NaN while no word is marked; then no start is found below and nothing is measured.
          const sentence = Number(words[0]?.closest<HTMLElement>('[data-sentence]')?.dataset.sentence)
          const place = `${sentence} ${words.length}`
          // The number of marked words tells which is the newest: three in sentence 2 make the
          // place "2 3" and the start `starts[2][2]`.
          const start = starts[sentence]?.[words.length - 1]
          // It is seen after the frame in which it is first there.
          if (place !== before && start !== undefined)
            setTimeout(() => differences.push(audio.currentTime * 1000 - start))
          // Remembered so that a word counts once, not again in each frame in which it stays the
          // newest.
          before = place
          requestAnimationFrame(look)
        }
        look()
      }),
    starts,
  )
  // The first is left out, as its word may have been green for a while when the looking began. Too
  // early counts as much as too late.
  for (const difference of differences.slice(1)) stopwatch.note('beside the voice (ms)', Math.abs(difference), 50)
})
