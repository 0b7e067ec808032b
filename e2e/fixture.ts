import { AxeBuilder } from '@axe-core/playwright'
import { type BrowserContext, test as base, expect, type Page } from '@playwright/test'
import { type Backend, startBackend } from '../backend/server'
import { checkLargeText } from './checkLargeText'

export { swipe } from './swipe'
export { expect }

interface Options {
  /** The language in which the learner's dictionary explains. */
  dbLanguage: string
  /** Whether the learner is new, and has to go through the first run. */
  isFirstRun: boolean
}

interface Fixtures {
  /** This test's own backend, which serves the page too: ask it what it received, tell it how to behave. */
  backend: Backend
  /** A page on another phone of the same learner. */
  secondPage: Page
  /** What the pages threw and nobody caught. The test fails for it, unless it empties the list. */
  uncaughtErrors: string[]
  /** Every text that came up since the test began. What shows only for a moment can't be missed here: toasts, progress. */
  shownTexts: string[]
}

/** `page.goto('/')` opens the app. Another device: `test.use({ locale: 'zh-CN', colorScheme: 'dark' })`. */
export const test = base.extend<Fixtures & Options>({
  dbLanguage: ['zh_CN', { option: true }],
  isFirstRun: [false, { option: true }],
  context: async ({ context, dbLanguage, isFirstRun }, use) => {
    await readBeforeTapping(context)
    if (!isFirstRun) await leaveFirstRun(context, dbLanguage)
    await use(context)
  },
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern what a fixture needs
  backend: async ({}, use) => {
    const backend = await startBackend({ app: process.env.APP_UNDER_TEST })
    await use(backend)
    await backend.close()
  },
  baseURL: ({ backend }, use) => use(backend.url),
  secondPage: async ({ backend, browser, dbLanguage }, use) => {
    await backend.seed()
    const phone = await browser.newContext()
    await readBeforeTapping(phone)
    await leaveFirstRun(phone, dbLanguage)
    await use(await phone.newPage())
    await phone.close()
  },
  uncaughtErrors: [
    async ({ context }, use) => {
      const errors: string[] = []
      await context.exposeFunction('tellUncaught', (text: string) => void errors.push(text))
      await context.addInitScript(() => {
        const { tellUncaught } = window as unknown as { tellUncaught(text: string): void }
        const tell = (error: unknown) => tellUncaught(error instanceof Error ? `${error.stack}` : String(error))
        window.addEventListener('error', ({ error, message }) => {
          if (!message.startsWith('ResizeObserver loop')) tell(error ?? message)
        })
        window.addEventListener('unhandledrejection', (event) => tell(event.reason))
      })
      await use(errors)
      expect(errors, 'The page threw and nobody caught it.').toEqual([])
    },
    { auto: true },
  ],
  shownTexts: async ({ context }, use) => {
    const texts: string[] = []
    await context.exposeFunction('tellShown', (text: string) => void texts.push(text))
    await context.addInitScript(() => {
      const { tellShown } = window as unknown as { tellShown(text: string): void }
      new MutationObserver((changes) => {
        for (const { target, type, addedNodes } of changes)
          for (const node of type === 'characterData' ? [target] : addedNodes)
            if (node.textContent) tellShown(node.textContent)
      }).observe(document, { childList: true, characterData: true, subtree: true })
    })
    await use(texts)
  },
})

/**
 * A test taps as soon as a button is there. Where that lies near the last one, the app takes it for the second half of a
 * double tap, unless the machine is slow. So the taps tell times as a learner's would, who reads first; `dblclick()` is still
 * a double tap.
 */
const readBeforeTapping = (phone: BrowserContext) =>
  phone.addInitScript(() => {
    let last = 0
    const tellTime = (click: MouseEvent) => {
      if (click.detail !== 1) return
      last = Math.max(click.timeStamp, last + 1000)
      Object.defineProperty(click, 'timeStamp', { value: last })
    }
    window.addEventListener('click', tellTime, { capture: true })
  })

/** The phone of a learner who knows the app. */
export function leaveFirstRun(phone: BrowserContext, dbLanguage: string) {
  const profile = JSON.stringify({ isFirstOpen: false, version: '1.18.0', dictModeProfile: { dbLanguage } })
  return phone.addInitScript((profile) => {
    if (!sessionStorage.hasProfile) localStorage.profile ??= profile
    localStorage.operation_tip_article_fullscreen_seek_never_show_v1 ??= 'true'
    localStorage.operation_tip_sentence_agent_never_show ??= 'true'
    sessionStorage.hasProfile = true // a reset of the app stays one
  }, profile)
}

/** Keeps requests waiting until the answer is called. */
export async function holdBack(page: Page, address: string | RegExp) {
  let letGo = () => {}
  const isFree = new Promise<void>((resolve) => {
    letGo = resolve
  })
  await page.route(address, async (route) => {
    await isFree
    await route.continue()
  })
  return letGo
}

/** The learner leaves the app ("hidden"), or comes back to it. */
export const turnApp = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((state) => {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, state)

/** Opens an address that leads learners home: a page for developers. */
export async function openAsDeveloper(page: Page, address: string) {
  await page.addInitScript(() => {
    if (window !== window.top) return // a web page within the app
    const profile = JSON.parse(localStorage.profile)
    profile.devModeProfile = { ...profile.devModeProfile, devModeEnable: true }
    localStorage.profile = JSON.stringify(profile)
  })
  await page.goto(address)
}

/**
 * Finds controls without a name, wrong roles and the like in what the page shows now, and controls that a large text cuts
 * off. That is the same in every browser, so only the newest looks, which can enlarge the text.
 */
export async function checkAccessibility(page: Page) {
  if (test.info().project.name !== 'newest') return
  const { violations } = await new AxeBuilder({ page })
    // The palette is given; its contrasts are no fault of a page.
    .options({ rules: { 'color-contrast': { enabled: false } }, resultTypes: ['violations'] })
    // Foreign web pages in a frame are none of ours, and for them it would open a page of its own each time.
    .setLegacyMode()
    .analyze()
  const found = violations.map(
    ({ help, nodes }) => `${help}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`,
  )
  expect(found).toEqual([])
  await checkLargeText(page)
}
