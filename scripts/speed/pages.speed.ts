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
    await phone.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
  }
})

test('from home to the main pages', async ({ page, backend, stopwatch }) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog', 'owl'] } })
  const ways = {
    Articles: [page.getByRole('button', { name: 'All articles' }), 'main li'],
    'An article': [
      page.getByRole('listitem').filter({ hasText: "Yesterday's Rice" }).getByRole('button').first(),
      '[data-sentence]',
    ],
    Words: [page.getByRole('button', { name: 'Words', exact: true }), 'main [data-index]'],
    Sentences: [page.getByRole('button', { name: 'Sentences', exact: true }), 'main h1 button'],
    Mine: [page.getByRole('button', { name: 'Mine', exact: true }), 'main button'],
  } as const
  await page.goto('/home')
  await page.waitForTimeout(5000)
  for (let round = 0; round < 4; round++) {
    for (const [name, [button, selector]] of Object.entries(ways)) {
      await page.goto('/home')
      await expect(button).toBeVisible()
      await page.waitForTimeout(3000)
      for (const state of ['first time', 'again']) {
        await stopwatch.slowDown()
        stopwatch.note(
          `${name}, ${state} (ms)`,
          await stopwatch.untilShown(`[data-route]:last-child ${selector}`, () => button.click()),
          100,
        )
        await page.waitForTimeout(500)
        if (round === 0) await page.screenshot({ path: `/tmp/h8/${name}.png` })
        await stopwatch.speedUp()
        await page.goBack()
        await page.waitForTimeout(1000)
      }
    }
  }
})
