import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { success } from '#/base/Outcome'
import { PictureSaver } from '#/model/links/PictureSaver'
import { WebPage } from './WebPage'

const caller = { origin: 'https://a.test', isOwn: false }

function open(title: string) {
  const http = { open: async () => success(new Response()) }
  return new WebPage(
    { url: 'https://a.test', title, redirect: { scheme: undefined, host: undefined } },
    {
      users: { autoLogin: async () => ({ code: 200, requestId: '1' }) },
      pictures: new PictureSaver(http, () => {}),
      clock: new FakeClock(),
      device: { open: () => true },
      devMode: { devModeEnable: false },
      handleDeepLink: () => {},
      open: (address) => ({ address, src: address, sandbox: '', key: undefined }),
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
