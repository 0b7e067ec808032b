import { randomUUID } from 'node:crypto'
import type { Backend } from '../../backend/server'
import { Finger, middleOf } from '../../e2e/finger'
import { expect } from '../../e2e/fixture'
import { test } from './fixture'

const topics = ['weather', 'journey', 'kitchen', 'library', 'mountain', 'holiday', 'neighbour']

/** Puts so many sentences into the learner's library. */
function keepSentences(backend: Backend, count: number, write: (number: number, topic: string | undefined) => string) {
  const id = randomUUID()
  const sentences = Array.from({ length: count }, (_, at) => ({
    user_sentence_book_id: id,
    sentence: write(at + 1, topics[at % topics.length]),
    translation: `第${at + 1}句讲的是以后发生的一切。`,
    source_type: 'manual',
    created_at: new Date(Date.now() - at * 1000),
  }))
  const books = [{ id, name: 'My Sentences', is_default: true }]
  return backend.seed({ rows: { user_sentence_books: books, user_sentence_book_sentences: sentences } })
}

test('a sentence library of 5,000', async ({ page, backend, stopwatch }) => {
  await keepSentences(
    backend,
    5000,
    (number, topic) => `Sentence ${number} tells of the ${topic}, and of all that came after it.`,
  )
  await page.goto('/sentence-library')
  await expect(page.getByText('Sentence 1 tells')).toBeVisible()

  const open = page.getByRole('button', { name: 'Sentences', exact: true })
  for (let round = 0; round < 5; round++) {
    await page.goto('/home')
    await page.waitForTimeout(3000)
    const { x, y } = await middleOf(open)
    const show = () => stopwatch.untilShown(['main [data-index="3"]', 'Sentence'], () => page.touchscreen.tap(x, y))
    await stopwatch.slowDown()
    await stopwatch.noteTime('first opening after a start', 150, show)
    await page.waitForTimeout(1000)
    await page.goBack()
    await page.waitForTimeout(500)
    await stopwatch.noteTime('opening again', 150, show)
    await page.waitForTimeout(500)
    await page.getByRole('button', { name: 'Search', exact: true }).tap()
    for (const letter of 'holiday') {
      const press = () => stopwatch.untilShown(['main', ''], () => page.keyboard.press(letter))
      await stopwatch.noteTime('letter of a search', 100, press)
      await page.waitForTimeout(100)
    }
    await expect(page.getByText('tells of the holiday').first()).toBeVisible()
    await expect(page.getByText('tells of the weather')).toHaveCount(0)
    await stopwatch.speedUp()
  }
})

test('the cards of the sentence player', async ({ page, backend, stopwatch }) => {
  await keepSentences(backend, 30, (number, topic) => `This is sentence ${number}, and it tells of the ${topic}.`)
  await page.goto('/sentence-library')
  await page.getByText('This is sentence 1,').click()
  await expect(page.getByRole('heading', { name: 'Sentence Player' })).toBeVisible()
  const finger = await Finger.on(page)
  const turn = async () => {
    await finger.drag({ x: 340, y: 600 }, { x: 60, y: 600 }, 20)
    await finger.up()
  }
  await stopwatch.slowDown()
  for (let round = 0; round < 5; round++) {
    await page.waitForTimeout(500)
    await stopwatch.noteFrames('turning a card', async () => {
      await turn()
      await page.waitForTimeout(500)
    })
  }
  await page.getByRole('button', { name: 'Play', exact: true }).last().click()
  for (let round = 0; round < 10; round++) {
    await page.waitForTimeout(1500)
    await stopwatch.noteTime('next sentence is heard', 100, () => stopwatch.untilHeard(turn))
  }
})
