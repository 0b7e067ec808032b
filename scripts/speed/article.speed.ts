import type { Page } from '@playwright/test'
import { published } from '../../backend/articles/published'
import { expect } from '../../e2e/fixture'
import { serveArticle } from '../../e2e/serveArticle'
import { test } from './fixture'

const find = (title: string) => [...published.values()].find((article) => article.title === title)?.id
const text = 'Then the wind took the kite, and the girl ran after it.'

/** Has the article be that many sentences of a second each. */
async function lengthen(page: Page, count: number) {
  const words = text.split(/(?<= )/)
  const sentences = Array.from({ length: count }, (_, start) => ({
    sentence: text,
    translation: '然后风把风筝带走了，女孩追了上去。',
    start,
    end: start + 0.95,
    startIndex: 0,
    endIndex: 0,
    parts: words.map((part, at) => {
      const begins = start + (at * 0.9) / words.length
      return { part, startIndex: 0, endIndex: 0, start: begins, end: begins + 0.05 }
    }),
  }))
  await serveArticle(page, sentences, count)
}

test('300 sentences scroll along with the voice', async ({ page, stopwatch }) => {
  await lengthen(page, 300)
  await page.goto(`/article?id=${find('The Red Kite')}`)
  await expect(page.getByRole('button', { name: 'Pause' })).toBeVisible()
  await page.waitForTimeout(3000)
  await stopwatch.slowDown()
  for (let part = 1; part <= 5; part++)
    await stopwatch.noteFrames('60 sentences', () => page.waitForTimeout(part < 5 ? 60_000 : 50_000))
})

test('the word that is green is the one that is heard', async ({ page, stopwatch }) => {
  const texts = page.waitForResponse('**/assets-host/articles/**.json')
  await page.goto(`/article?id=${find('The Smell of Rain')}`)
  const sentences: { parts: { start: number }[] }[] = await (await fetch((await texts).url())).json()
  const starts = sentences.map(({ parts }) => parts.map(({ start }) => start * 1000))
  await expect(page.getByRole('button', { name: 'Pause' })).toBeVisible()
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
          const sentence = Number(words[0]?.closest<HTMLElement>('[data-sentence]')?.dataset.sentence)
          const place = `${sentence} ${words.length}`
          const start = starts[sentence]?.[words.length - 1]
          // It is seen after the frame in which it is first there.
          if (place !== before && start !== undefined)
            setTimeout(() => differences.push(audio.currentTime * 1000 - start))
          before = place
          requestAnimationFrame(look)
        }
        look()
      }),
    starts,
  )
  for (const difference of differences.slice(1)) stopwatch.note('beside the voice (ms)', Math.abs(difference), 50)
})
