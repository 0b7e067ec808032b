/*
 * Drives the search and the word page in a browser, from finding a word through its sections,
 * explaining sheet and sounds to the error report. The helpers for field, tabs and sheet return
 * locators, which look at the page anew at every use, so one expression stays valid while pages
 * come and go. Through `backend` a test changes the answers of a path with `behave`, whose
 * returned function ends that, reads the requests that came with `received`, or takes the server
 * away with `close`. Such changes have to come before the step that sends the request.
 */
import type { Page } from '@playwright/test'
import { utf8Encode } from '../src/base/encoding'
import { checkAccessibility, expect, test } from './fixture'

const openWord = (page: Page, word: string) => page.goto(`/word?word=${utf8Encode(word)}`)
const field = (page: Page) => page.getByRole('searchbox')
const tabs = (page: Page) => page.getByRole('tab')
/**
 * Matches whatever dialog is open. Clicks and text checks through it fail when two are open at
 * once, so a closing sheet has to be gone before the next step.
 */
const sheet = (page: Page) => page.getByRole('dialog')

test('a word that the search finds opens with its sounds and sections, and is remembered', { tag: '@oldest' }, async ({
  page,
}) => {
  await page.goto('/search')
  // This holds because Playwright starts each test with storage of its own; a word opened in
  // another test can't show up here.
  await expect(page.getByText('No search history')).toBeVisible()
  await field(page).fill('appl')
  await expect(page.getByRole('heading', { name: 'Dictionary' })).toBeVisible()
  await expect(page.getByRole('listitem').nth(0)).toContainText('apple n. 苹果')
  await expect(page.getByRole('listitem').nth(1)).toContainText('apply')
  // The online search is offered when the dictionary finds nothing, as with "zorbing" below, so it
  // must be absent here.
  await expect(page.getByText('Online Search:')).toHaveCount(0)

  await page.getByRole('button', { name: 'apple' }).click()
  await expect(page.getByRole('heading', { name: 'apple', exact: true })).toBeVisible()
  // On the coloured head the button is white: the sheet of a page holds over the one that the app starts with.
  await expect(page.getByRole('button', { name: 'Cancel' }).last()).toHaveCSS('color', 'rgb(255, 255, 255)')
  await expect(page.getByText('U.K.')).toBeVisible()
  await expect(page.getByText('U.S.')).toBeVisible()
  // A list given to `toHaveText` must match in number and order: a fourth tab would fail this too.
  await expect(tabs(page)).toHaveText(['Explain', 'Phrases', 'Examples'])
  // The page below is in sight until the new one has come in.
  await expect(page.getByRole('main').last().getByText('苹果；苹果树')).toBeVisible()
  await checkAccessibility(page)

  await page.goBack()
  await field(page).fill('')
  await expect(page.getByRole('heading', { name: 'History' })).toBeVisible()
  // One pattern allows exactly one item, so typing "appl" without opening it has left no entry of
  // its own.
  await expect(page.getByRole('main').getByRole('listitem')).toHaveText([/apple/])

  await openWord(page, 'responsibility')
  await expect(page.getByRole('heading', { name: 'responsibility' })).toBeVisible()
  await checkAccessibility(page) // a long word, in large text too
})

test('a word of an example is explained in a sheet, which leads to its page', async ({ page }) => {
  await openWord(page, 'foot')
  // Without `exact`, a longer sentence that contains "went" would match as well.
  await page.getByText('went', { exact: true }).click()
  await expect(sheet(page).getByRole('heading', { name: 'went' })).toBeVisible()
  await expect(sheet(page)).toContainText('去；走；离开')
  await checkAccessibility(page)
  await sheet(page).getByRole('button', { name: 'See Definition >' }).click()
  // The sheet was headed by the form "went", but the page it leads to is that of "go". Without
  // `exact`, headings that merely contain "go" would match too.
  await expect(page.getByRole('heading', { name: 'go', exact: true })).toBeVisible()
  await expect(page.getByText('did:')).toHaveText('did:went')
  await expect(page.getByText('done:')).toHaveText('done:gone')
  await expect(page.getByText('doing:')).toHaveText('doing:going')
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'foot', exact: true })).toBeVisible()
})

for (const browser of ['any browser', 'an older Safari'])
  test(`the sections lead to their places and follow the scrolling in ${browser}`, async ({ page }) => {
    // Init scripts only affect documents loaded afterwards, so this has to come before `openWord`.
    if (browser === 'an older Safari')
      await page.addInitScript(() => {
        // A check such as `'onscrollend' in element` now says no.
        Reflect.deleteProperty(HTMLElement.prototype, 'onscrollend')
        // Registered on the window in the capture phase before any script of the page, it stops
        // the event ahead of every other listener. Without it, code that listens without checking
        // for support would still be served.
        addEventListener('scrollend', (event) => event.stopImmediatePropagation(), true)
      })
    await openWord(page, 'go')
    // `and` keeps the tabs that are also selected. The text checks below fail if two tabs are
    // selected at once.
    const shown = tabs(page).and(page.locator('[aria-selected="true"]'))
    await expect(shown).toHaveText('Explain')
    await tabs(page).getByText('Phrases').click()
    await expect(page.getByRole('heading', { name: 'Explain' })).not.toBeInViewport()
    await expect(shown).toHaveText('Phrases')
    // Scrolls without touching a tab, so the selection can only have followed the scrolling.
    await page.getByRole('heading', { name: 'Explain' }).scrollIntoViewIfNeeded()
    await expect(shown).toHaveText('Explain')
  })

test('a word that only the server knows is looked up there, and stays', async ({ page, backend }) => {
  await page.goto('/word/search')
  await field(page).fill('zorbing')
  await expect(page.getByText('Spelling tip(s)')).toBeVisible()
  await expect(page.getByText('Search results are empty.')).toBeVisible()
  await page.getByRole('button', { name: 'Online Search: zorbing' }).click()
  await expect(page.getByText('太空球运动')).toBeVisible()
  await expect(tabs(page).nth(1)).toHaveText('Related')

  // From here on no answer can come from the server: what the search finds for "zorb" must have
  // been kept by the app when the word was looked up.
  await backend.close()
  await page.getByRole('button', { name: 'Search zorbing' }).click()
  await field(page).fill('zorb')
  await expect(page.getByRole('button', { name: 'zorbing n. 太空球运动' })).toBeVisible()
})

test('a word that nobody knows has no sections; one that nobody can be asked about may come later', async ({
  page,
  backend,
}) => {
  await page.goto('/word/search')
  await field(page).fill('blorft')
  await page.getByRole('button', { name: 'Online Search: blorft' }).click()
  await expect(page.getByText('No Data')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Search blorft' })).toHaveText('blorft')
  // A count of zero would also hold on a page that is still loading, so "No Data" is awaited
  // first.
  await expect(tabs(page)).toHaveCount(0)
  await page.getByRole('button', { name: 'Cancel' }).last().click()
  await expect(field(page)).toHaveValue('blorft')

  const comeBack = backend.behave('/v2/word/result', { status: 503 })
  await field(page).fill('zorbing')
  await page.getByRole('button', { name: 'Online Search: zorbing' }).click()
  await expect(page.getByText('No Data')).toBeVisible()
  await checkAccessibility(page)
  // Has to precede the click, or the retry would get status 503 again.
  comeBack()
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByText('太空球运动')).toBeVisible()
})

test('a translation that the server is still making appears by itself', async ({ page, backend }) => {
  // Leaves the rest of the word as it is, so its English explanation can be shown while the
  // translation is pending.
  const change = (word: object) => ({ ...word, translation: null, translateUpdateTime: null })
  backend.behave('/v2/word/result', { change, times: 2 })
  await openWord(page, 'phubbing')
  await expect(page.getByText('looking at your phone')).toBeVisible()
  await expect(page.getByRole('progressbar').first()).toBeVisible()
  await expect(page.getByText('低头症')).toBeVisible()
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  // Two changed answers and then the whole one make three requests. This check doesn't wait, so it
  // comes after the progress bars have gone.
  expect(backend.received('/v2/word/result')).toHaveLength(3)
})

test('an error is reported with its kind and a picture', async ({ page, backend, shownTexts }) => {
  await openWord(page, 'apple')
  await page.getByRole('button', { name: 'More' }).click()
  await page.getByRole('menuitem', { name: 'Report error' }).click()
  const submit = sheet(page).getByRole('button', { name: 'Submit' })
  await expect(submit).toBeDisabled()
  await sheet(page).getByRole('button', { name: 'Examples' }).click()
  await expect(submit).toBeEnabled()
  // Choosing the same kind again takes the choice back, which disables the button once more.
  await sheet(page).getByRole('button', { name: 'Examples' }).click()
  await expect(submit).toBeDisabled()
  await sheet(page).getByRole('button', { name: 'Definition' }).click()
  await sheet(page).getByRole('textbox').fill(' Also a company. ')
  await checkAccessibility(page)

  const pick = async (name: string, buffer: Buffer) => {
    await expect(sheet(page)).toHaveCount(1) // the last choice has left
    await page.getByRole('button', { name: 'Add Image' }).click()
    // Listens before the click that opens the chooser; awaiting it here would block, since nothing
    // has been clicked yet.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Choose from Gallery' }).click()
    await (await chooser).setFiles({ name, mimeType: 'image/png', buffer })
  }
  const picture = await page.screenshot()
  // The bytes and the type are those of a PNG, so it is the ending of the name that gets it
  // refused.
  await pick('apple.gif', picture)
  await expect.poll(() => shownTexts).toContain('Only JPG, PNG, or WebP images are supported.')
  // Now the name passes but the content can't be read as a picture, which gives a different
  // message.
  await pick('apple.png', Buffer.from('no picture'))
  await expect.poll(() => shownTexts).toContain('Failed to select image')
  await pick('apple.PNG', picture)
  await expect(page.getByRole('button', { name: 'Remove' })).toBeVisible()

  const serve = backend.behave('/v1/app/image/upload', { code: 500 })
  await submit.click()
  await expect.poll(() => shownTexts).toContain('Failed to upload report image')
  // The report waits for its picture: when the upload fails, nothing is sent.
  expect(backend.received('/v1/user/dict/report')).toHaveLength(0)
  serve()
  // Nothing is filled in again, so the form must have kept its kind, text and picture after the
  // failure.
  await submit.click()
  await expect.poll(() => shownTexts).toContain('Submitted successfully')
  await expect(sheet(page)).toHaveCount(0)
  const [report] = backend.received('POST /v1/user/dict/report')
  // The button "Definition" is sent as "Explain", the text has lost its outer spaces, and the
  // picture chosen as PNG is named as a JPEG.
  expect(report?.body).toEqual({
    word: 'apple',
    dictId: expect.any(String),
    type: 'Explain',
    text: 'Also a company.',
    image: expect.stringMatching(/\.jpg$/),
  })
})

test('a word is heard, and again from the phone when the server is gone', { tag: '@oldest' }, async ({
  page,
  backend,
}) => {
  /** The seconds of what was heard to its end. */
  const heard: number[] = []
  // Must come before the init script, which reads `tellHeard` from the window as soon as it runs.
  await page.exposeFunction('tellHeard', (seconds: number) => void heard.push(seconds))
  await page.addInitScript(() => {
    const { tellHeard } = window as unknown as { tellHeard(seconds: number): void }
    const { play } = HTMLMediaElement.prototype
    // A plain function and not an arrow, since `this` has to be the element that plays.
    HTMLMediaElement.prototype.play = function (this: HTMLMediaElement) {
      // Before the app lets go of it, and once for each sound: all have the same element.
      this.addEventListener('ended', () => tellHeard(this.duration), { capture: true, once: true })
      return play.call(this)
    }
  })
  await openWord(page, 'apple')
  await page.getByText('U.K.').click()
  await expect.poll(() => heard).toHaveLength(1)
  expect(heard[0]).toBeGreaterThan(0.2)
  expect(heard[0]).toBeLessThan(1.5)
  expect(backend.received('/v2/tts/create')).toHaveLength(1)

  await backend.close()
  await page.getByText('U.K.').click()
  // If the first sound took 0.8 seconds, this expects [0.8, 0.8]: the same recording, heard to its
  // end without a server.
  await expect.poll(() => heard).toEqual([heard[0], heard[0]])
})

test('on a network that brings nothing, the phone says a word itself after ten seconds', async ({ page }) => {
  await page.clock.install()
  await page.addInitScript(() => {
    class Utterance {
      constructor(readonly text: string) {}
    }
    Object.assign(window, { SpeechSynthesisUtterance: Utterance })
    // Offers one British voice, whatever voices the machine has.
    SpeechSynthesis.prototype.getVoices = () => [{ lang: 'en-GB' } as SpeechSynthesisVoice]
    // Makes no sound but puts the text into the title, where the test can read it.
    SpeechSynthesis.prototype.speak = ({ text }) => {
      document.title = `"${text}"`
    }
  })
  await openWord(page, 'apple')
  // The handler neither answers nor aborts, so the request stays open.
  await page.route('**/v2/tts/create', () => {})
  await expect(page.getByText('U.K.')).toBeVisible() // while the clock stands still, nothing loads
  // The clock can only be moved forward; a minute ahead is surely later than the page's own time.
  await page.clock.pauseAt(Date.now() + 60_000)
  const question = page.waitForRequest('**/v2/tts/create')
  await page.getByText('U.K.').click()
  // Time may only run once the request is under way, or the ten seconds wouldn't be spent waiting
  // for it.
  await question
  await page.clock.runFor(10_000)
  await expect(page).toHaveTitle('"apple"')
})
