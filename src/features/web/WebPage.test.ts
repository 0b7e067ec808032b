import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { success } from '#/base/Outcome'
import { PictureSaver } from '#/model/links/PictureSaver'
import { WebPage } from './WebPage'

const caller = { origin: 'https://a.test', isOwn: true }

function open(title: string, network = { isThere: true }, links: string[] = []) {
  const http = { open: async () => success(new Response()) }
  return new WebPage(
    { url: 'https://a.test', title, redirect: { scheme: undefined, host: undefined } },
    {
      users: { autoLogin: async () => ({ code: 200, requestId: '1' }) },
      pictures: new PictureSaver(http, () => {}),
      clock: new FakeClock(),
      device: { open: async (address) => address === 'shop://pay', isTapped: true },
      onUnopened: (link) => links.push(`unopened ${link}`),
      devMode: { devModeEnable: false },
      handleDeepLink: (link) => links.push(link),
      open: (address) => ({ address, src: address, sandbox: '', key: undefined, isOwn: address === 'https://a.test' }),
      canReach: async () => network.isThere,
      history: { begin() {}, loaded() {}, goBack: () => false },
      alert: async () => {},
      close: () => {},
    },
  )
}

test.each([
  ['', 'My bank', ''],
  ['Help', 'Help', 'Help'],
])('opened as "%s", a page is called "%s", and one that it leads to "%s"', async (title, own, next) => {
  const page = open(title)
  await page.answer('pageReady', 'My bank', caller)
  expect(page.state.title).toBe(own)
  await page.answer('pageNavigates', 'https://other.test', caller)
  expect(page.state.title).toBe(next)
})

test('the title of a page goes with it, but not that of a page that has come meanwhile', async () => {
  const page = open('')
  const first = await page.answer('pageReady', 'My bank', caller)
  const second = await page.answer('pageReady', 'My letters', caller)
  const leave = (answer: unknown) => page.answer('pageLeaves', (answer as { greeting: number }).greeting, caller)
  await leave(first)
  expect(page.state).toMatchObject({ title: 'My letters', hasBridge: true })
  await leave(second)
  expect(page.state).toMatchObject({ title: '', hasBridge: false })
})

test('a page of the product needn’t say whose it is, but what may have taken its place does', async () => {
  const page = open('Help')
  page.finishLoading()
  expect(page.state.foreignHost).toBeUndefined()
  const { greeting } = (await page.answer('pageReady', '', caller)) as { greeting: number }
  page.finishLoading()
  expect(page.state.foreignHost).toBeUndefined()
  await page.answer('pageLeaves', greeting, caller)
  expect(page.state.foreignHost).toBe('a.test')
  await page.answer('pageReady', '', { origin: 'https://other.test', isOwn: false })
  expect(page.state.foreignHost).toBe('other.test')
  page.retry()
  page.finishLoading()
  page.finishLoading()
  expect(page.state.foreignHost).toBe('a.test')
})

test('a page without an origin of its own is named after the host that it lies on', async () => {
  const page = open('')
  await page.answer('pageReady', '', { origin: 'null', isOwn: false })
  expect(page.state.foreignHost).toBe('a.test')
})

test.each(['tavrino://about', 'intent://about#Intent;scheme=tavrino;end'])('%s opens in the app', async (address) => {
  const links: string[] = []
  const page = open('', undefined, links)
  expect(await page.answer('openExternal', address, caller)).toBe(true)
  await page.answer('pageNavigates', address, caller)
  expect(links).toEqual(['tavrino://about', 'tavrino://about'])
})

test('a link that no app opens is told of, whichever way the page tries it', async () => {
  const links: string[] = []
  const page = open('', undefined, links)
  expect(await page.answer('openExternal', 'shop://pay', caller)).toBe(true)
  expect(await page.answer('openExternal', 'chat://group', caller)).toBe(false)
  await page.answer('pageNavigates', 'chat://group', caller)
  await expect.poll(() => links).toEqual(['unopened chat://group', 'unopened chat://group'])
})

test('a page whose host cannot be reached can be tried again', async () => {
  const network = { isThere: false }
  const page = open('', network)
  await expect.poll(() => page.state.isUnreached).toBe(true)
  network.isThere = true
  page.retry()
  await Promise.resolve()
  expect(page.state).toMatchObject({ isUnreached: false, isLoading: true, sources: [{ address: 'https://a.test' }] })
})
