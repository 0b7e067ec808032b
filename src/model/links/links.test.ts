import { expect, onTestFinished, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { success } from '#/base/Outcome'
import { FakePreferences } from '#/platform/Preferences'
import { DeepLinkService } from './DeepLinkService'
import { decideNavigation } from './decideNavigation'
import { getStartLink } from './getStartLink'
import { JsApi } from './JsApi'
import { convertAndroidIntentToSchemeUrl, launchExternalUrl } from './launchExternalUrl'
import { PictureSaver } from './PictureSaver'
import { WebPages } from './WebPages'

const origin = 'https://app.test'
const policies = { privacyPolicyUrl: `${origin}/assets-host/privacy.html`, userProtocolUrl: '' }
const look = { theme: 'dark', language: 'zh-CN', isScripted: true } as const

test.each([
  ['https://a.test/?theme=light&b=1', 'https://a.test/?theme=dark&b=1'],
  ['asset://assets/data/a.html', `${origin}/assets/data/a.html`],
  ['asset://assets/../assets-host/uploads/a.html', `${origin}/assets-host/uploads/a.html`],
  ['javascript:alert(1)', undefined],
  ['tavrino://about', undefined],
  ['https://[a', undefined],
])('%s is loaded as %s', (address, src) => {
  const source = new WebPages(
    origin,
    () => policies,
    async () => true,
  ).open(address, look)
  expect(source?.src.replace(/[?&](lang|bridge)=[^&]*/g, '')).toBe(src)
})

test.each([
  ['the privacy policy', policies.privacyPolicyUrl, 'null', 'its key', true],
  ['what has taken its place', policies.privacyPolicyUrl, 'null', 'another', false],
  ['a file of the app', 'asset://assets/a.html', 'null', 'its key', true],
  ['a file that a learner sent', `${origin}/assets-host/uploads/a.html`, 'null', 'its key', false],
  ['another host', 'https://a.test', 'https://a.test', 'its key', false],
])('of %s, the app knows whether it is its own', (_, address, sender, key, isOwn) => {
  const pages = new WebPages(
    origin,
    () => policies,
    async () => true,
  )
  const source = pages.open(address, look)
  if (!source) throw new Error('not opened')
  // What keeps its origin could read the app's storage, if that were the app's own.
  expect(source.sandbox.includes('allow-same-origin')).toBe(!source.src.startsWith(origin))
  expect(pages.identify(sender, key === 'its key' ? source.key : key, source).isOwn).toBe(isOwn)
})

test.each([
  ['tavrino://oauth/drive?code=1', 'close'],
  ['TAVRINO://about', 'app'],
  ['mailto:a@b.test', 'outside'],
  ['intent://a#Intent;end', 'outside'],
  ['https://a.test', 'stay'],
  ['about:blank', 'stay'],
])('the link %s leads to: %s', (address, way) => {
  expect(decideNavigation(address, { scheme: 'tavrino', host: 'oauth/drive' })).toBe(way)
})

test.each([
  ['intent://pay?a=1#Intent;scheme=shop;S.browser_fallback_url=https%3A%2F%2Fa.test;end', 'shop://pay?a=1'],
  ['intent://pay#Intent;S.browser_fallback_url=https%3A%2F%2Fa.test%2F%3Fb%3D1+2;end', 'https://a.test/?b=1+2'],
  ['intent://pay#Intent;end', undefined],
  ['intent://pay', undefined],
])('%s stands for %s', async (address, plain) => {
  expect(convertAndroidIntentToSchemeUrl(address)).toBe(plain)
  const open = async (target: string) => target.startsWith('https:')
  expect(await launchExternalUrl(address, open)).toBe(Boolean(plain?.startsWith('https:')))
})

function makeApi() {
  const clock = new FakeClock()
  const events: unknown[] = []
  const http = { open: async () => success(new Response(new Blob(['a'], { type: 'text/html' }))) }
  const api = new JsApi({
    users: { autoLogin: async () => ({ code: 200, result: { token: 'abc' }, requestId: '7' }) },
    pictures: new PictureSaver(http, (_, name) => events.push(`saved ${name}`)),
    clock,
    launch: async (address) => events.push(`launched ${address}`) > 0,
    onToolbarVisible: (isVisible) => events.push(`toolbar ${isVisible}`),
    onClosePage: (result) => events.push(['closed', result]),
  })
  const call = (method: string, argument?: unknown, isOwn = true) => api.call(method, argument, { origin, isOwn })
  return { call, clock, events }
}

test.each([
  ['testAsyn', 'abc', 'abc [ asyn call]', []],
  ['login', null, { code: 200, result: { token: 'abc' } }, []],
  ['setToolbarVisible', 'true', { success: false, error: 'show parameter is required (boolean)' }, []],
  ['setToolbarVisible', { show: false }, { success: true }, ['toolbar false']],
  ['openExternal', { url: 'tel:1' }, true, ['launched tel:1']],
  ['saveImageToAlbum', {}, { success: false, error: 'image url or data is required' }, []],
  ['saveImageToAlbum', { data: 'YQ==', fileName: 'a.exe' }, { success: true, filePath: null }, ['saved a.png']],
  ['saveImageToAlbum', 'file:///a.png', { success: false, error: 'image data is empty' }, []],
  ['saveImageToAlbum', 'https://a.test', { success: false, filePath: null, error: 'save image failed' }, []],
  ['debugLog', { source: 'page', event: 'dom.click' }, { success: true, ignored: true }, []],
  ['constructor', null, { success: false, error: 'There is no method constructor' }, []],
])('a page that asks %s %j is answered %j', async (method, argument, answer, effects) => {
  const { call, events } = makeApi()
  expect(await call(method, argument)).toEqual(answer)
  expect(events).toEqual(effects)
})

test('a page closes once, after it got its answer, with the result that it names', async () => {
  const { call, clock, events } = makeApi()
  expect(await call('closePage', { result: 42 })).toEqual({ success: true })
  expect(events).toEqual([])
  expect(await call('closePage', 43)).toEqual({ success: true, ignored: true })
  await clock.advance(0)
  expect(events).toEqual([['closed', 42]])
})

function followLinks(...links: string[]) {
  const events: unknown[] = []
  const preferences = new FakePreferences()
  const navigator = { navigateTo: (name: string) => events.push(name), popToRouteOrNavigate: () => events.push('home') }
  const devMode = { devModeEnable: false }
  const hasPage = (address: string) => !address.startsWith('/old')
  const start = () => new DeepLinkService(navigator, devMode, ['share.test'], preferences, hasPage)
  const service = start()
  for (const link of links) service.handleDeepLink(link)
  return { service, events, devMode, restart: start }
}

test.each([
  ['tavrino://about', ['/about']],
  ['TAVRINO://Word/Search', ['/word/search']],
  ['tavrino://web?url=https%3A%2F%2Fa.test%2F%3Fb%3D1+2', ['/web?url=https%3A%2F%2Fa.test%2F%3Fb%3D1%202']],
  ['https://share.test/about', ['/about']],
  ['tavrino://notifications/42', ['/system-notifications/detail?id=42']],
  ['https://other.test/about', []],
  ['tavrino://settings', ['home']],
  ['tavrino://web', ['home']],
  ['tavrino://dev', ['home']],
  ['tavrino://open?text=a', ['home']],
  ['tavrino://article', []],
  ['no link', []],
])('the link %s opens %j', (link, opened) => {
  expect(followLinks(link).events).toEqual(opened)
})

test('the app’s own links open in browsers that find no host in them', () => {
  class OlderURL extends URL {
    override get host() {
      return /^https?:/.test(this.protocol) ? super.host : ''
    }
  }
  vi.stubGlobal('URL', OlderURL)
  onTestFinished(() => void vi.unstubAllGlobals())
  expect(followLinks('tavrino://notifications/42').events).toEqual(['/system-notifications/detail?id=42'])
  expect(followLinks('tavrino://album?id=5').service.state.pending).toEqual({ kind: 'album', id: '5' })
})

test.each([
  ['https://share.test/?ref=ABC', true],
  ['https://share.test/album/share/5', true],
  ['https://share.test/privacy.html', false],
  ['https://other.test/share/5', false],
])('whether %s leads into the app: %s', (link, isAppLink) => {
  expect(followLinks().service.isAppLink(link)).toBe(isAppLink)
})

test('developer pages open in developer mode', () => {
  const { service, events, devMode } = followLinks()
  devMode.devModeEnable = true
  service.handleDeepLink('tavrino://dev')
  expect(events).toEqual(['/dev'])
})

test.each([
  [['tavrino://article?id=1', 'tavrino://album?id=2&shareid=3'], { kind: 'albumShare', id: '3' }],
  [['tavrino://playlist?id=1'], { kind: 'playlist', id: '1' }],
  [['https://share.test/share/4'], { kind: 'articleShare', id: '4' }],
  [['https://share.test/album/share/5'], { kind: 'albumShare', id: '5' }],
  [['tavrino://article?id=1', 'tavrino://about'], undefined],
])('of the links %j, the last one waits for the home page and is opened once', (links, expected) => {
  const { service } = followLinks(...links)
  const opened: unknown[] = []
  const off = service.onStudyLink((link) => opened.push(link))
  expect(service.processPendingLinks()).toBe(false)
  expect(opened).toEqual(expected ? [expected] : [])
  off()
})

test.each([
  ['/?link=tavrino%3A%2F%2Fabout', 'tavrino://about'],
  ['/?link=web%2Btavrino%3A%2F%2Fabout', 'tavrino://about'],
  ['/share/abc', 'https://app.test/share/abc'],
  ['/share/article?id=1', undefined],
  ['/about?link=tavrino%3A%2F%2Fdev', undefined],
  ['/', undefined],
])('the app starts at %s with the link %s', (address, link) => {
  expect(getStartLink(new URL(address, origin))).toBe(link)
})

test.each([
  ['/?link=tavrino%3A%2F%2Fabout', ['/about']],
  ['/word?word=apple', ['/word?word=apple']],
  ['/old/page?id=1', []],
  ['/dev', []],
])(
  'what a new learner came for, %s, opens once after the questions, also when the page was loaded anew',
  (path, opened) => {
    const { service, events } = followLinks()
    service.keepStart(new URL(path, origin))
    service.keepStart(new URL('/welcome/questions', origin))
    expect(events).toEqual([])
    service.openKeptStart()
    service.openKeptStart()
    expect(events).toEqual(opened)
  },
)

test('by which links a learner came is told once, also when the page was loaded anew meanwhile', () => {
  const { service, restart } = followLinks('tavrino://article?id=1&ref=ABC')
  service.keepStart(new URL('/?utm_source=mail', origin))
  const again = restart()
  again.keepStart(new URL('/welcome', origin))
  const told: string[] = []
  again.onArrival((link) => told.push(link))
  again.openStart(new URL('/?utm_source=chat', origin))
  restart().onArrival((link) => told.push(link))
  expect(told).toEqual(['tavrino://article?id=1&ref=ABC', `${origin}/?utm_source=mail`, `${origin}/?utm_source=chat`])
})
