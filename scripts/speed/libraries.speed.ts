import { ask, signIn } from '../../backend/ask'
import { Finger } from '../../e2e/finger'
import { expect } from '../../e2e/fixture'
import { test } from './fixture'

const count = 1000

test('a library of 1,000 articles', async ({ page, backend, stopwatch }) => {
  await backend.seed()
  const token = await signIn(backend)
  const make = async (path: string, json: object) =>
    (await ask(backend, 'POST', path, { json, token })).result as { id: string }
  const album = await make('/v1/learn/album/create', { name: 'Letters', description: 'Mine' })
  const articleIds: string[] = []
  // Of a mere number no article is made. Else the backend would speak a thousand of them meanwhile, on a core of its own.
  for (let number = 1; number <= count; number++)
    articleIds.push((await make('/v3/learn/article/create', { text: String(number) })).id)
  await make('/v2/learn/album/articles/add', { albumId: album.id, articleIds })

  const finish = (article: { enTitle: string }) => {
    const title = `Letter ${article.enTitle}`
    return { ...article, title, enTitle: title, status: 'DONE', failure: null, audioDuration: 90 }
  }
  backend.behave('/v4/learn/article/list', { change: (page) => ({ ...page, records: page.records.map(finish) }) })

  await page.goto(`/album?id=${album.id}`)
  const rows = page.getByRole('listitem')
  await expect(rows.first()).toBeVisible()
  await page.waitForTimeout(3000) // the app has just started
  const finger = await Finger.on(page)
  const flick = async (times: number) => {
    for (let flick = 0; flick < times; flick++) {
      await finger.drag({ x: 150, y: 700 }, { x: 150, y: 200 }, 8)
      await finger.up()
      await page.waitForTimeout(300)
    }
  }
  await stopwatch.slowDown()
  for (let round = 0; round < 3; round++) await stopwatch.noteFrames('scrolling', () => flick(8))

  await page.getByRole('button', { name: 'Select and sort' }).click()
  await expect(rows.getByRole('checkbox').first()).toBeVisible()
  for (let round = 0; round < 3; round++) await stopwatch.noteFrames('scrolling while ordering', () => flick(8))
  await page.waitForTimeout(1000)
  for (let round = 0; round < 3; round++) {
    const handle = { x: 390 - 16 - 28, y: 500 }
    await stopwatch.noteFrames('dragging a row', async () => {
      await finger.drag(handle, { ...handle, y: 560 }, 20)
      await finger.drag({ ...handle, y: 560 }, { ...handle, y: 300 }, 40)
      await finger.up()
      await page.waitForTimeout(500)
    })
  }
})
