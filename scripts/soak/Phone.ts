import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { type BrowserContext, chromium, type ElementHandle, type Locator, type Page } from 'playwright'
import { findBrowser } from '../browser.mjs'
import type { Value } from './Diary'
import type { Trial } from './Trial'

/**
 * "lossy": the server does what it is asked, and its answer gets lost. "repeating": it is asked twice. "late": it answers when
 * nobody may wait for it any more.
 */
type Network = 'fine' | 'none' | 'lossy' | 'repeating' | 'late'

const leastPatienceMs = 6000

const profile = { isFirstOpen: false, version: '1.18.0', dictModeProfile: { dbLanguage: 'zh_CN' } }
const stored = {
  profile: JSON.stringify(profile),
  learning_mode: 'LearningModeOption.typing',
  word_assessment_enabled: 'true',
  SentencePlaybackSettings: '{"playMode":"dictation"}',
  operation_tip_article_fullscreen_seek_never_show_v1: 'true',
  operation_tip_sentence_agent_never_show: 'true',
}

/** A phone of the learner: a browser with files of its own, which outlive it. */
export class Phone {
  #context: BrowserContext | undefined
  #page: Page | undefined
  #network: Network = 'fine'
  /** Somebody else has used it, and may have left something that waits there. */
  isLent = false
  /** Grows when the page ends: what vanishes then was not acknowledged. */
  turn = 0

  constructor(
    readonly trial: Trial,
    readonly number: number,
  ) {}

  get context(): BrowserContext {
    if (!this.#context) throw new Error('The phone is off')
    return this.#context
  }

  get page(): Page {
    if (!this.#page) throw new Error('The phone is off')
    return this.#page
  }

  async start() {
    const { folder, timezone, random } = this.trial
    this.#context = await chromium.launchPersistentContext(join(folder, `phone-${this.number}`), {
      executablePath: findBrowser(),
      args: ['--no-sandbox', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'], // it beeps
      viewport: { width: 390, height: 844 },
      locale: 'en-GB',
      timezoneId: timezone,
    })
    this.#page = this.context.pages()[0]
    this.context.setDefaultTimeout(60_000)
    await this.context.clock.install({ time: this.trial.now() })
    const known = { ...stored, first_learner: this.trial.learnerId }
    await this.context.addInitScript((known) => Object.assign(localStorage, { ...known, ...localStorage }), known)
    await this.context.route(/\/(data|api)\//, async (route) => {
      const network = this.#network
      if (network === 'fine' || (network !== 'none' && random.happens(0.4))) return route.continue()
      const response = network === 'none' ? undefined : await route.fetch().catch(() => undefined)
      if (network === 'repeating') return route.continue()
      if (network === 'late') await wait(random.upTo(20_000))
      await (network === 'late' && response ? route.fulfill({ response }) : route.abort()).catch(() => {}) // nobody waits
    })
    await this.setNetwork(this.#network)
    const startedAt = Date.now()
    await this.open('/')
    await this.page.waitForFunction(() => JSON.parse(localStorage.profile).user?.supabaseUserId)
    // On a busy machine, everything takes longer.
    this.context.setDefaultTimeout(Math.min(Math.max(leastPatienceMs, Date.now() - startedAt), 4 * leastPatienceMs))
  }

  async setNetwork(network: Network) {
    this.#network = network
    await this.context.setOffline(network === 'none')
  }

  async reload() {
    this.turn++
    await this.page.reload()
  }

  /** The browser dies with all that it hadn't written to the disk yet, and is started again. */
  async kill() {
    this.turn++
    const session = await this.context.browser()?.newBrowserCDPSession()
    const { processInfo } = (await session?.send('SystemInfo.getProcessInfo')) ?? { processInfo: [] }
    const browser = processInfo.find(({ type }) => type === 'browser')
    if (!browser) throw new Error('The browser has no process')
    process.kill(-browser.id, 'SIGKILL') // with those that it has started
    await wait(200)
    await this.start()
  }

  /** For some seconds there is no room for anything. */
  async fillStorage() {
    const devtools = await this.context.newCDPSession(this.page)
    await devtools.send('Storage.overrideQuotaForOrigin', { origin: this.trial.backend.url, quotaSize: 1_000_000 })
    await wait(5000)
    await devtools.detach()
  }

  /** Somebody else signs in. */
  async lend({ email, password }: Trial['friend']) {
    const { page } = this
    this.isLent = true
    await this.open('/home/mine')
    await page.getByRole('button', { name: 'Tap to login' }).click()
    await page.getByRole('button', { name: 'Continue with Email' }).click()
    await page.getByRole('textbox', { name: 'Please input email address' }).fill(email)
    await page.getByRole('button', { name: 'Next' }).click()
    const field = page.getByRole('textbox', { name: 'Please input password' })
    await field.fill(password)
    await field.press('Enter')
    await page.waitForURL(/home$/)
  }

  /** Signs out whoever has used the phone meanwhile, and waits until it is the learner's again. */
  async takeBack() {
    const { page, trial } = this
    if (!page.url().startsWith(trial.backend.url)) await this.open('/') // it couldn't be opened the last time
    const name = await page.evaluate(() => JSON.parse(localStorage.profile).user?.username)
    if (name) {
      await this.open('/home/mine')
      await page.getByRole('button', { name: new RegExp(`^${name}`) }).click()
      await page.getByRole('button', { name: 'Sign Out' }).click()
      const confirm = page.getByRole('dialog').getByRole('button', { name: 'Sign Out' })
      await confirm.click()
      const isOut = page.getByRole('button', { name: 'Tap to login' })
      const isUnsent = page.getByText('has not been sent yet')
      await isUnsent.or(isOut).waitFor({ timeout: 40_000 }) // so long it may try to send everything
      if (await isUnsent.isVisible()) {
        await wait(1000) // a tap at once would be the second half of a double one
        await confirm.click()
      }
      await isOut.waitFor()
    }
    await page.waitForFunction(() => JSON.parse(localStorage.profile).user?.supabaseUserId)
  }

  /** The learner goes on in another tab. */
  async openTab({ isFormerClosed }: { isFormerClosed: boolean }) {
    this.turn++
    const { page } = this
    this.#page = await this.context.newPage()
    await this.open('/home/glossary')
    if (isFormerClosed) await page.close()
  }

  /** Opens a page by its address or, as learners do, with a button of home. */
  async open(address: string, name?: RegExp): Promise<Locator> {
    const { page } = this
    if (name && page.url().endsWith('/home') && this.trial.random.happens(0.7))
      await page.getByRole('button', { name }).first().click()
    else await page.goto(this.trial.backend.url + address)
    await wait(300)
    await this.#takeOver()
    return page.getByRole('main').last()
  }

  /** What the page says; nothing when it can't be read. */
  async readScreen(): Promise<string> {
    await this.#takeOver().catch(() => {}) // the browser may be dead
    const main = this.page.getByRole('main').last()
    const text = await main.innerText({ timeout: 1000 }).catch(() => '')
    return text.replaceAll(/\s+/g, ' ')
  }

  /** Does what has to be found once under each of these names, and ends when the screen has acknowledged it. */
  async make(names: readonly string[], act: () => Promise<unknown>) {
    const { turn } = this
    const { diary } = this.trial
    diary.begin(names)
    const isRefused = (await act()) === false
    if (turn === this.turn && !isRefused) diary.acknowledge(names)
  }

  /** The same, where the screen acknowledges it by going on from what it asked. */
  give(names: readonly string[], asked: ElementHandle<Element>, act: () => Promise<void>) {
    const { page } = this
    return this.make(names, async () => {
      await act()
      await page.waitForFunction((asked) => !asked.isConnected || asked.closest('[inert]'), asked)
      await wait(100)
      return !(await page.getByText('could not be saved').isVisible())
    })
  }

  /** Chooses one of these values. Until the screen has said which, it may be any. */
  async choose(name: string, values: readonly Value[], act: () => Promise<Value>) {
    const { turn } = this
    const { diary } = this.trial
    diary.values.set(name, values)
    const value = await act()
    if (turn === this.turn) diary.values.set(name, [value])
    diary.note(`  ${name}: ${diary.values.get(name)}`)
  }

  /** Types the words that are asked, until there are no more. */
  async type(most: number, ...kinds: readonly string[]) {
    const next = this.page.locator('[data-page] [role=img]:not([inert] *):not(:has([data-look=correct]))').last()
    const details = this.page.getByRole('button', { name: 'Next Word' })
    for (let left = this.trial.random.upTo(most); left > 0; left--) {
      const card = (await next.elementHandle({ timeout: 3000 }).catch(() => null)) as ElementHandle<Element> | null
      if (!card) return
      const field = await card.evaluateHandle(
        (card) => card.closest('main')?.querySelector('input') as HTMLInputElement,
      )
      const word = (await card.textContent()) ?? ''
      const names = kinds.map((kind) => `${kind} ${word}`)
      await this.give(names, card, () => field.type(word.replaceAll(/[^a-z]/gi, '')))
      if (await details.isVisible()) await details.click()
    }
  }

  /** Another tab may have the learner's words. */
  async #takeOver() {
    const takeOver = this.page.getByRole('button', { name: 'Use it here' })
    if (await takeOver.isVisible()) await takeOver.click()
  }
}
