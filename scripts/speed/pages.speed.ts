import { middleOf } from '../../e2e/finger'
import { expect } from '../../e2e/fixture'
import { test } from './fixture'

test('the first screen on a slow network', async ({ page, stopwatch }) => {
  const phone = await page.context().newCDPSession(page)
  await stopwatch.slowDown()
  // As "slow 4G" is usually taken: 1.6 megabits a second, and 150 ms there and back.
  await phone.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: (1.6 * 1024 * 1024) / 8,
    uploadThroughput: (750 * 1024) / 8,
  })
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('nav button')) setTimeout(() => Object.assign(window, { usableAt: performance.now() }))
      else requestAnimationFrame(look)
    }
    look()
  })
  for (let round = 0; round < 5; round++) {
    await page.goto('/')
    const usable = await page.waitForFunction(() => (window as { usableAt?: number }).usableAt)
    stopwatch.note('usable (ms)', (await usable.jsonValue()) ?? 0, 2000)
    await page.waitForTimeout(1000)
    const origin = new URL(page.url()).origin
    await page.goto('about:blank')
    await phone.send('Network.clearBrowserCache')
    await phone.send('Storage.clearDataForOrigin', {
      origin,
      storageTypes: 'cache_storage,service_workers,indexeddb,file_systems',
    })
  }
})

test('from home to the main pages', async ({ page, backend, stopwatch }) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog', 'owl'] } })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const card = (title: string) => page.getByRole('listitem').filter({ hasText: title }).getByRole('button').first()
  const ways = {
    'The title of an article': [card('The Wrong Train'), ['h1', 'The Wrong Train']],
    'An article': [card("Yesterday's Rice"), ['[data-sentence]', '']],
    'A library': [card('Everyday English'), ['main li', '']],
    Words: [button('Words'), ['main button', 'My Vocabulary']],
    Sentences: [button('Sentences'), ['h1 button', 'My Sentences']],
    Mine: [button('Mine'), ['main button', 'Study Time']],
  } as const
  await page.goto('/home')
  await page.waitForTimeout(5000)
  for (let round = 0; round < 3; round++) {
    for (const [name, [way, shown]] of Object.entries(ways)) {
      await page.goto('/home')
      await expect(way).toBeVisible()
      await page.waitForTimeout(3000)
      for (const state of ['first time', 'again']) {
        const { x, y } = await middleOf(way)
        await stopwatch.slowDown()
        const open = () => stopwatch.untilShown(shown, () => page.touchscreen.tap(x, y))
        await stopwatch.noteTime(`${name}, ${state}`, 100, open)
        await page.waitForTimeout(500)
        await stopwatch.speedUp()
        await page.goBack()
        await page.waitForTimeout(1000)
      }
    }
  }
})
