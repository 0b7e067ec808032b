/*
 * Opens dialogs on a real navigator and leaves them in the ways a learner can: by button, by a tap
 * beside them, by Escape. The tests check the answer that arrives, the navigator's stack and the
 * focus. In the stack the page itself counts as one entry, so a length of 1 means that no dialog
 * is open and 2 that one is.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { tap } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { Dialogs } from './Dialogs'

/**
 * The click gives the opener the focus before a dialog takes it, so that a test can see it return
 * there afterwards.
 */
async function renderDialogs() {
  const { navigator } = await renderStack(<button type="button">{'Opener'}</button>)
  await page.getByText('Opener').click()
  return { dialogs: new Dialogs(navigator), navigator }
}

const press = (name: string) => page.getByRole('button', { name }).click()
/**
 * The position counts from the dialog's top left corner, so a y of -40 lies above the card.
 * `force` skips the check that the point hits the dialog, which it is meant to miss.
 */
const tapOutside = () => page.getByRole('dialog').click({ position: { x: 20, y: -40 }, force: true })
const pressEscape = () => userEvent.keyboard('{Escape}')

test.each([
  ['the positive button', () => press('Delete'), true],
  ['the negative button', () => press('Cancel'), false],
  ['a tap beside it', tapOutside, false],
  ['Escape', pressEscape, false],
])('a notice answered by %s', async (_, answer, isConfirmed) => {
  const { dialogs, navigator } = await renderDialogs()
  const notice = dialogs.showNoticeDialog({ message: 'Delete it?', positiveText: 'Delete', negativeText: 'Cancel' })
  await expect.element(page.getByRole('dialog', { name: 'Delete it?' })).toHaveFocus()

  await answer()
  // Escape closes the dialog without an answer, and the comparison with `true` in
  // `showNoticeDialog` turns that into false as well.
  expect(await notice).toBe(isConfirmed)
  expect(navigator.stack).toHaveLength(1)
  await expect.element(page.getByText('Opener')).toHaveFocus()
})

// Unlike a notice, a tip keeps the two ways of leaving apart: a tap beside it acknowledges, while
// Escape gives `undefined`, so a caller can tell that nothing was chosen.
test.each([
  ['Got it', () => press('Got it'), 'acknowledge'],
  ["Don't remind me again", () => press("Don't remind me again"), 'neverShow'],
  ['a tap beside it', tapOutside, 'acknowledge'],
  ['Escape', pressEscape, undefined],
])('an operation tip left by %s', async (_, leave, action) => {
  const { dialogs } = await renderDialogs()
  const tip = dialogs.showOperationTipDialog({ title: 'Operation Tip', message: 'Swipe to seek.' })
  await leave()
  expect(await tip).toBe(action)
})

test('a long notice stays on the screen, its buttons in reach', async () => {
  const { dialogs } = await renderDialogs()
  const notice = dialogs.showNoticeDialog({ message: 'All of it. '.repeat(500), positiveText: 'OK' })
  await expect.element(page.getByRole('dialog')).toBeInTheDocument()
  const box = page.getByRole('dialog').element().getBoundingClientRect()
  expect(box.top).toBeGreaterThanOrEqual(0)
  expect(box.bottom).toBeLessThanOrEqual(844)
  await press('OK')
  expect(await notice).toBe(true)
})

test('finished work closes its own loading dialog, not what the learner opened meanwhile', async () => {
  const { dialogs, navigator } = await renderDialogs()
  const loading = dialogs.showLoading()
  await expect.element(page.getByRole('dialog')).toBeInTheDocument()
  // Escape has already removed the loading dialog, so the later `close` must find nothing of its
  // own to remove. If it took the topmost entry instead, the notice would vanish and the stack
  // would shrink to 1.
  await pressEscape()
  // Nobody answers this notice, so its promise stays pending and must not be awaited.
  void dialogs.showNoticeDialog({ message: 'Something else', positiveText: 'OK' })
  loading.close()
  expect(navigator.stack).toHaveLength(2)
  await expect.element(page.getByRole('dialog', { name: 'Something else' })).toBeVisible()
})

test('a double tap answers a dialog, and does nothing to the page below or to the next dialog', async () => {
  const reached = vi.fn()
  // The button fills the whole screen, so a tap that slips through a closing dialog is bound to
  // reach it and be counted.
  const { navigator } = await renderStack(
    <button type="button" style={{ position: 'fixed', inset: 0 }} onClick={reached}>
      {'Page'}
    </button>,
  )
  const dialogs = new Dialogs(navigator)
  const ask = () => dialogs.showNoticeDialog({ message: 'Delete it?', positiveText: 'Delete' })
  const tapTwice = async () => tap(page.getByRole('button', { name: 'Delete' }).element(), 2)

  const first = ask()
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await tapTwice()
  expect(await first).toBe(true)

  // The next dialog opens as soon as the first is answered, with its button in the same place,
  // where the second tap of the pair could hit it. `second` resolves only with the answer to that
  // next dialog.
  const second = ask().then(ask)
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await tapTwice()
  await expect.element(page.getByRole('dialog')).toBeVisible()
  expect(navigator.stack).toHaveLength(2)
  // A later single tap does answer, so the protection against the double tap wears off and doesn't
  // leave the dialog dead.
  await tap(page.getByRole('button', { name: 'Delete' }).element(), 1)
  expect(await second).toBe(true)

  expect(reached).not.toHaveBeenCalled()
  // The same must hold for the page: once the dialogs are gone, one tap arrives exactly once.
  await tap(page.getByText('Page').element(), 1)
  await expect.poll(() => reached.mock.calls).toHaveLength(1)
})
