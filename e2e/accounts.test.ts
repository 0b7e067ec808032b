/*
 * Plays the life of an account in the browser, from the first code to the deletion, against a
 * backend whose letters and rows the tests can read. The helpers walk through the screens as a
 * learner would. `enterAddress` stops after the address, because what follows depends on the
 * account: a code, a password or a passkey. `signIn` goes on with a code, so it serves only
 * accounts that have neither of the other two. Letters are counted from the start of a test, so
 * the numbers given to `codeFrom` include those of earlier sign-ins.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server'
import { checkAccessibility, expect, test, turnApp } from './fixture'

const anna = 'anna@example.com'
const ben = 'ben@example.com'

/**
 * Without `exact` a name also matches as a part and in any case: "DELETE" would find "DELETE
 * ACCOUNT" too, and "Next" would find "Next Word".
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** Each mail counts once: the next code is that of the next one. */
async function codeFrom(backend: Backend, email: string, mails = 1) {
  // A function, so that each round of the poll counts the letters that have come by then.
  const letters = () => backend.letters.filter(({ to }) => to === email)
  await expect.poll(() => letters().length).toBeGreaterThanOrEqual(mails)
  return /\d{8}/.exec(letters().at(-1)?.text ?? '')?.[0] ?? ''
}

async function enterAddress(page: Page, email: string) {
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Tap to login' }).click()
  await button(page, 'Continue with Email').click()
  await page.getByRole('textbox', { name: 'Please input email address' }).fill(email)
  await button(page, 'Next').click()
}

async function signIn(page: Page, backend: Backend, email: string) {
  // Counted before the new code is asked for. At a second sign-in there is one letter already, so
  // the wait is for two; otherwise the old code would be taken.
  const mails = backend.letters.filter(({ to }) => to === email).length
  await enterAddress(page, email)
  // Nothing is clicked afterwards: the last digit sends the code.
  await page.getByRole('textbox', { name: 'Please input code' }).fill(await codeFrom(backend, email, mails + 1))
  // The end of the address matters, as the way begins at /home/mine, which also contains "home".
  await expect(page).toHaveURL(/home$/)
}

/**
 * Needs somebody who is signed in, and the name that is shown at present: after a renaming the old
 * one finds no button.
 */
async function openAccount(page: Page, name: string) {
  await page.goto('/home/mine')
  await page.getByRole('button', { name }).click()
  await expect(page.getByRole('heading', { name: 'Account' })).toBeVisible()
}

/**
 * Leaves the outcome open: with answers that haven't been sent, a second dialog comes instead of
 * the sign-out. `signOut` is for when nothing is left to send.
 */
async function askToSignOut(page: Page) {
  await button(page, 'Sign Out').click()
  // The page and its dialog each have a button of this name, so it is looked for within the
  // dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Sign Out' }).click()
}

async function signOut(page: Page) {
  await askToSignOut(page)
  await expect(page.getByRole('button', { name: 'Tap to login' })).toBeVisible()
}

test('an address and its code open an account, and the last digit confirms', { tag: '@oldest' }, async ({
  page,
  backend,
  shownTexts,
}) => {
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Tap to login' }).click()
  await checkAccessibility(page)
  await button(page, 'Continue with Email').click()
  const address = page.getByRole('textbox', { name: 'Please input email address' })
  await address.fill('anna@')
  await address.press('Enter')
  await expect.poll(() => shownTexts).toContain('Please input a valid email address')
  // The spaces must be gone when the letter is sent, since `codeFrom` looks for exactly this
  // address.
  await address.fill(` ${anna} `)
  await checkAccessibility(page)
  await button(page, 'Next').click()
  await expect(page.getByText('Verification code sent')).toBeVisible()
  await expect.poll(() => shownTexts).toContain('Resend code (59)')
  await checkAccessibility(page)
  const code = page.getByRole('textbox', { name: 'Please input code' })
  const right = await codeFrom(backend, anna)
  // Wrong in any case, even if the random code should happen to be all zeros.
  await code.fill(right === '00000000' ? '00000001' : '00000000')
  await expect.poll(() => shownTexts).toContain('The code is wrong or has expired.')
  await expect(button(page, 'Confirm')).toHaveText('Confirm')
  await code.fill(right)
  await expect(page).toHaveURL(/home$/)
  // One request for the wrong code and one for the right one, though Confirm was never clicked:
  // each full code was sent once, by its last digit.
  expect(backend.received('/v1/user/emailLogin')).toHaveLength(2)
  await openAccount(page, 'anna')
  await checkAccessibility(page)
})

test('a password opens the account after a sign-out, and only the right one', async ({ page, backend, shownTexts }) => {
  await signIn(page, backend, anna)
  await openAccount(page, 'anna')
  await page.getByRole('button', { name: /^Login Password/ }).click()
  const password = page.getByRole('textbox', { name: 'Please set password' })
  // Five characters, one fewer than are needed.
  await password.fill('abc12')
  await button(page, 'Save Password').click()
  await expect.poll(() => shownTexts).toContain('Password must be at least 6 characters')
  await password.fill('abc123')
  await button(page, 'Save Password').click()
  // A new password has to be confirmed by a code as well; the first letter was that of the
  // sign-in.
  await page.getByRole('textbox', { name: 'Please input code' }).fill(await codeFrom(backend, anna, 2))
  await expect.poll(() => shownTexts).toContain('Password set successfully')
  await signOut(page)

  // From here on the same address leads to the password instead of a code, so `signIn` would wait
  // for a letter in vain.
  await enterAddress(page, anna)
  const login = page.getByRole('textbox', { name: 'Please input password' })
  await login.fill('abc124')
  await checkAccessibility(page)
  await login.press('Enter')
  await expect.poll(() => shownTexts).toContain('Password incorrect')
  await login.fill('abc123')
  await login.press('Enter')
  await expect(page).toHaveURL(/home$/)
})

test('another name and a picture show on the own page, unless somebody else has the name', async ({
  page,
  secondPage,
  backend,
  shownTexts,
}) => {
  // Ben comes first, so that his name is taken when Anna tries it. She writes it with a capital,
  // which must not make it another name.
  await signIn(secondPage, backend, ben)
  await signIn(page, backend, anna)
  await openAccount(page, 'anna')
  await button(page, 'anna Edit Profile').click()
  await page.getByRole('button', { name: /^Username/ }).click()
  const rename = async (name: string) => {
    await page.getByRole('textbox', { name: 'Enter username' }).fill(name)
    await button(page, 'Confirm').click()
  }
  await rename('Ben')
  await expect.poll(() => shownTexts).toContain('Save failed')
  await rename(' 小安 ')
  await expect.poll(() => shownTexts).toContain('Save successful')
  await checkAccessibility(page)

  await button(page, 'Change picture').click()
  // The wait begins before the click and is awaited after it; begun later, it could miss the
  // event.
  const choosing = page.waitForEvent('filechooser')
  await button(page, 'Choose from Gallery').click()
  await (await choosing).setFiles('public/assets/images/img_logo.webp')
  await expect(button(page, 'Change picture').locator('img')).toBeVisible()
  // Loaded anew, so the name and the picture must have been kept and not just be left on the
  // screen.
  await page.goto('/home/mine')
  await expect(page.getByRole('button', { name: '小安' }).locator('img')).toBeVisible()
})

test('a passkey opens the account until it is deleted', { tag: '@oldest' }, async ({ page, context, backend }) => {
  const devtools = await context.newCDPSession(page)
  await devtools.send('WebAuthn.enable')
  // A passkey device made of software: it keeps the keys itself and confirms by itself that
  // somebody is there, so no dialog of the system waits for a hand.
  await devtools.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
      automaticPresenceSimulation: true,
    },
  })
  await signIn(page, backend, anna)
  await openAccount(page, 'anna')
  await page.getByRole('button', { name: /^Passkeys/ }).click()
  await expect(page.getByText('No passkey yet')).toBeVisible()
  await button(page, 'Add new passkey').click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Added:' })).toBeVisible()
  await page.goBack()
  await signOut(page)

  // No letter is read and no button clicked after the address: the passkey alone must lead home.
  await enterAddress(page, anna)
  await expect(page).toHaveURL(/home$/)
  await openAccount(page, 'anna')
  await page.getByRole('button', { name: /^Passkeys/ }).click()
  // This tells that the passkey was really used for the sign-in above; when it was new, the entry
  // was only known by "Added:".
  await expect(page.getByText('Last used:')).toBeVisible()
  await checkAccessibility(page) // the end of the authenticator, which needs the browser's tools for itself
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('No passkey yet')).toBeVisible()
  await page.goBack()
  await signOut(page)
  // With the passkey gone, the same address leads to a code again.
  await enterAddress(page, anna)
  await expect(page.getByText('Verification code sent')).toBeVisible()
})

test('what was learned without an account belongs to the first one, everywhere, and to nobody else', async ({
  page,
  secondPage,
  backend,
  shownTexts,
}) => {
  // The script runs at every load of this page. `??=` sets the value only where none is stored, so
  // it doesn't overwrite what the app has written since.
  await page.addInitScript(() => {
    localStorage.review_words_per_group ??= '50' // chosen before there was an account
  })
  const words = ['apple', 'bread', 'chair', 'dream', 'earth', 'fruit', 'grass', 'horse', 'island', 'juice']
  await backend.seed({ books: { 'My Vocabulary': words } })
  const showWords = async (page: Page) => {
    await page.goto('/home/glossary')
    await expect(page.getByText('Unseen 10/10')).toBeVisible()
    // The last of the ten words: the list is there to its end, not only its count.
    await expect(page.getByRole('button', { name: /^juice\b/ })).toBeVisible()
  }
  const showSettings = async (perReview: string) => {
    await page.goto('/study/settings')
    await expect(page.getByRole('button', { name: 'Words per review session' })).toContainText(perReview)
  }
  await showWords(page)
  await page.getByRole('button', { name: /^juice\b/ }).click() // remembered among the words that were looked up
  await expect(page.getByRole('heading', { name: 'juice' })).toBeVisible()
  await signIn(page, backend, anna)
  await showWords(page)
  await showSettings('50 words')
  // The second page never ran the script above and has looked up nothing, so its words can only
  // come from the account.
  await signIn(secondPage, backend, anna)
  await showWords(secondPage)

  await openAccount(page, 'anna')
  await signOut(page)
  // Emptied in place, because the fixture goes on filling this same array. What Anna saw is
  // forgotten, and the check below is about Ben alone.
  shownTexts.length = 0
  await signIn(page, backend, ben)
  await page.goto('/home/glossary')
  await expect(page.getByRole('heading', { name: 'No Words Yet' })).toBeVisible()
  await page.goto('/home/dictionary')
  await expect(page.getByText('No Record')).toBeVisible()
  // Ben has chosen nothing, so he must see another number than Anna's 50.
  await showSettings('100 words')
  // Comparing the list itself, not its length, lets a failure show which texts gave a word away.
  expect(shownTexts.filter((text) => words.some((word) => text.includes(word)))).toEqual([])

  await openAccount(page, 'ben')
  await signOut(page)
  await signIn(page, backend, anna)
  await showWords(page)
  await showSettings('50 words')
})

test('answers of a tunnel outlive the sign-out, and are sent when their learner is back', async ({
  page,
  context,
  backend,
}) => {
  await page.addInitScript(() => {
    localStorage.learning_mode = 'LearningModeOption.normal'
  })
  const learner = await backend.seed({ books: { 'My Vocabulary': ['apple', 'bread', 'chair', 'dream'] } })
  await signIn(page, backend, anna)
  await button(page, 'Words').click()
  await button(page, 'Start').click()
  await expect(button(page, 'Know')).toBeVisible()
  // Only after the first card is there, as the exercise has to be loaded while there is a
  // connection.
  await context.setOffline(true)
  // Three of the four words, so the exercise isn't finished and the fourth card is waiting.
  for (let answers = 0; answers < 3; answers++) {
    await button(page, 'Know').click()
    await button(page, 'Next Word').click()
  }
  await expect(button(page, 'Know')).toBeVisible()
  // Back through the app itself: `openAccount` would load a page, for which there is no connection
  // now.
  await page.goBack()
  await page.goBack()
  await button(page, 'Mine').click()
  await page.getByRole('button', { name: 'anna' }).click()
  await askToSignOut(page)
  const notice = page.getByRole('dialog', { name: /^Some of your latest learning has not been sent yet/ })
  await expect(notice).toBeVisible()
  // Nothing has arrived yet, so the three rows at the end must come from what the phone kept
  // through the sign-out.
  expect(await learner.rows('user_word_learning_log')).toEqual([])
  await checkAccessibility(page)
  await notice.getByRole('button', { name: 'Sign Out' }).click()
  await expect(page.getByRole('button', { name: 'Tap to login' })).toBeVisible()
  await context.setOffline(false)
  await signIn(page, backend, anna)
  await expect.poll(async () => (await learner.rows('user_word_learning_log')).length).toBe(3)
})

test('a session that ends on another phone ends the exercise, and its answers arrive after the sign-in', async ({
  page,
  secondPage,
  backend,
}) => {
  await page.addInitScript(() => {
    localStorage.learning_mode = 'LearningModeOption.normal'
  })
  const learner = await backend.seed({ books: { 'My Vocabulary': ['apple', 'bread', 'chair', 'dream'] } })
  // Before the first page is loaded, so that the app's timers run by this clock from the start.
  await page.clock.install()
  await signIn(page, backend, anna)
  await signIn(secondPage, backend, anna)
  await button(page, 'Words').click()
  await button(page, 'Start').click()
  // The answers are refused until `repair` is called, so the one below stays on the phone while
  // its session ends.
  const repair = backend.behave('/data/rest/v1/rpc/keep_word_answers', { status: 503 })
  await button(page, 'Know').click()
  await button(page, 'Next Word').click()

  await openAccount(secondPage, 'anna')
  await secondPage.getByRole('button', { name: /^Login Password/ }).click()
  await secondPage.getByRole('textbox', { name: 'Please set password' }).fill('abc123')
  await button(secondPage, 'Save Password').click()
  // The third letter: each of the two pages needed one to sign in.
  await secondPage.getByRole('textbox', { name: 'Please input code' }).fill(await codeFrom(backend, anna, 3))
  await expect(secondPage.getByRole('heading', { name: 'Account' })).toBeVisible()
  // Some time has to pass in the exercise, or there would be little to report. As the answers only
  // meet a 503, it is another request that has to find the session ended.
  await page.clock.fastForward(10_000)
  await turnApp(page, 'hidden') // the minutes are reported
  const notice = page.getByRole('dialog', { name: 'Your session has expired. Please log in again.' })
  await expect(notice).toBeVisible()
  await expect(button(page, 'Know')).toBeHidden()
  expect(await learner.rows('user_word_learning_log')).toEqual([])

  // Before the sign-in, so that the answer that was kept can be taken when it is sent again.
  repair()
  await notice.getByRole('button', { name: 'Login' }).click()
  await button(page, 'Continue with Email').click()
  // The address isn't typed again: the form still has it. As the account has a password by now,
  // that is asked for, not a code.
  await button(page, 'Next').click()
  const login = page.getByRole('textbox', { name: 'Please input password' })
  await login.fill('abc123')
  await login.press('Enter')
  await expect.poll(async () => (await learner.rows('user_word_learning_log')).length).toBe(1)
})

test('a deleted account leaves no row behind', async ({ page, backend }) => {
  // A book, a word and a status, so that each of the three tables below has something to lose.
  const learner = await backend.seed({ books: { 'My Vocabulary': ['apple'] }, statuses: { apple: 'done' } })
  await signIn(page, backend, anna)
  await openAccount(page, 'anna')
  await page.getByRole('button', { name: /^Delete Account/ }).click()
  await checkAccessibility(page)
  await button(page, 'DELETE ACCOUNT').click()
  await checkAccessibility(page)
  await button(page, 'CANCEL').click()
  // Cancelling must leave everything as it was; this also shows that there was a row before the
  // deletion.
  expect(await learner.rows('user_glossary_book_words')).toHaveLength(1)
  await button(page, 'DELETE ACCOUNT').click()
  await button(page, 'DELETE').click()
  await expect(page).toHaveURL(/home$/)
  // The rows are read from the backend itself, since a signed-out app would look empty even if
  // they were still there.
  for (const table of ['user_glossary_books', 'user_glossary_book_words', 'user_word_learning_status'])
    expect(await learner.rows(table)).toEqual([])
  await page.goto('/home/mine')
  await expect(page.getByRole('button', { name: 'Tap to login' })).toBeVisible()
})
