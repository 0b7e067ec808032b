/*
 * Opens sheets through Sheets on a real navigator and ends them by choice, tap, key or pull. The
 * promise of a sheet tells what was chosen, and the length of the navigator's stack whether the
 * sheet is still open. Some tests freeze animations or set the times of events themselves, since
 * the outcome hangs on milliseconds. The pull rules are also checked directly on keepsPull, with
 * plain elements.
 */
import { expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { ScrollView, SortableList } from '#/ui/list'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { keepsPull } from './keepsPull'
import { Sheets } from './Sheets'

async function renderSheets() {
  const { navigator } = await renderStack(null)
  return { sheets: new Sheets(navigator), navigator }
}

/** Waits until the sheet has come in. */
async function comeIn() {
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await expect.poll(() => page.getByRole('dialog').element().getAnimations()).toHaveLength(0)
}

async function tapOutside() {
  await comeIn()
  // A y of -40 lies above the sheet's upper edge. Without force, the click would wait for the
  // dialog itself to be hit there.
  await page.getByRole('dialog').click({ position: { x: 195, y: -40 }, force: true })
}

test.each([
  ['an option', () => page.getByRole('button', { name: 'By letters' }).click(), 2],
  ['a tap beside the sheet', tapOutside, undefined],
  ['Escape', () => userEvent.keyboard('{Escape}'), undefined],
])('the options picker gives the choice: %s', async (_, choose, value) => {
  const { sheets } = await renderSheets()
  // Not awaited yet, because it settles only once the sheet has been answered or dismissed below.
  const choice = sheets.showOptionsPicker({
    title: 'Order',
    selected: 1,
    options: [
      { value: 1, title: 'By time' },
      { value: 2, title: 'By letters' },
    ],
  })
  await expect.element(page.getByRole('button', { name: 'By time' })).toHaveAttribute('aria-current', 'true')
  await choose()
  expect(await choice).toBe(value)
})

test('the cross and the close button choose nothing', async () => {
  const { sheets } = await renderSheets()
  const sheet = sheets.showCustomModalBottomSheet('Content', { title: 'Playlist', showCloseAction: true })
  await page.getByRole('button', { name: 'Close' }).click()
  expect(await sheet).toBeUndefined()

  const list = sheets.showListOptionsBottomSheet({ label: 'Order', options: [{ value: 'a', label: 'A', icon: null }] })
  await page.getByRole('dialog', { name: 'Order' }).getByRole('button', { name: 'Close' }).click()
  expect(await list).toBeUndefined()
})

test('the second tap of a double tap does not move a slider that the first one has brought', async () => {
  const { sheets } = await renderSheets()
  const setPlaybackRate = (playbackRate: number) => cdp().send('Animation.setPlaybackRate', { playbackRate })
  const slider = page.getByRole('slider')
  // Asks the browser which element a tap on the slider's middle would hit, which is another one
  // while the slider is covered or takes no pointer events.
  const isInReach = () => {
    const { x, y, width, height } = slider.element().getBoundingClientRect()
    return document.elementFromPoint(x + width / 2, y + height / 2) === slider.element()
  }
  await cdp().send('Animation.enable')
  // At rate 0 animations stand still, so the test can pick the moment itself instead of racing
  // against the sheet.
  await setPlaybackRate(0)
  try {
    void sheets.showCustomModalBottomSheet(<input type="range" />, { title: 'Speed' })
    await expect.element(slider).toBeInTheDocument()
    // Puts each animation 240 ms in, about when a second tap would come.
    for (const animation of document.getAnimations()) animation.currentTime = 240
    expect(isInReach()).toBe(false)
  } finally {
    // The rate holds for the whole page, so it must be reset even when the test fails. The
    // animations then run to their end and the slider can be reached.
    await setPlaybackRate(1)
  }
  await expect.poll(isInReach).toBe(true)
})

/** Drags the sheet's head down with the mouse, in steps that tell of so many milliseconds. */
function pull(distance: number, stepMs: number) {
  const head = page.getByRole('heading').element()
  const { x, y } = head.getBoundingClientRect()
  const send = (type: string, step: number) => {
    const event = new PointerEvent(type, {
      bubbles: true,
      pointerType: 'mouse',
      pointerId: 1,
      buttons: type === 'pointerup' ? 0 : 1,
      clientX: x + 5,
      clientY: y + 5 + (distance * step) / 5,
    })
    // An event's own timeStamp is read-only and tells the real time. An own property hides it, so
    // the speed that the sheet works out doesn't depend on how fast the test runs.
    head.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: 1000 + step * stepMs }))
  }
  send('pointerdown', 0)
  for (let step = 1; step <= 5; step++) send('pointermove', step)
  // Lifted at the place and time of the last move, so the finger never rests and the speed of that
  // move counts.
  send('pointerup', 5)
}

// With five steps, 60 pixels at 10 ms each make 12 / 10 = 1.2 pixels in a millisecond, above the
// 0.4 of a fling. At 150 ms it is 12 / 150 = 0.08, and 60 pixels are far from half of a sheet
// whose content alone is 300 high, so it stays.
test.each([
  ['flung down leaves', 60, 10, true],
  ['slowly pulled down a little stays', 60, 150, false],
  ['slowly pulled below its half leaves', 300, 150, true],
])('a sheet that is %s', async (_, distance, stepMs, isLeaving) => {
  const { sheets, navigator } = await renderSheets()
  void sheets.showCustomModalBottomSheet('Content', { title: 'Playlist', fixedHeight: 300 })
  await comeIn()
  pull(distance, stepMs)
  // The page below counts as one entry and the open sheet as the second.
  expect(navigator.stack).toHaveLength(isLeaving ? 1 : 2)
})

test('a pull belongs to what can still scroll up or keeps it to itself', () => {
  const sheet = document.createElement('div')
  sheet.innerHTML = `
    <header data-pull><i></i></header>
    <div class="list" style="height: 50px; overflow: auto"><i style="display: block; height: 200px"></i></div>
    <div class="wheel" style="height: 50px; overflow: auto; overscroll-behavior-y: none">
      <i style="display: block; height: 200px"></i>
    </div>
    <div class="handle" style="touch-action: none"><i></i></div>`
  // Only an element in the document has a layout, and so something to scroll.
  document.body.append(sheet)
  const keeps = (selector: string, type = 'touch') => {
    const event = new PointerEvent('pointermove', { pointerType: type, bubbles: true })
    // Dispatching gives the event its target, which it keeps afterwards for keepsPull to start
    // from.
    sheet.querySelector(selector)?.dispatchEvent(event)
    return keepsPull(event, sheet)
  }
  // The list is at its top, so a finger pulling down takes the sheet along. Scrolled by 20 further
  // below, it keeps the pull for itself.
  expect(keeps('.list i')).toBe(false)
  expect(keeps('.wheel i')).toBe(true)
  expect(keeps('.handle i')).toBe(true)
  // A mouse may pull only at parts marked with data-pull, such as the header.
  expect(keeps('.list i', 'mouse')).toBe(true)
  expect(keeps('header i', 'mouse')).toBe(false)
  sheet.querySelector('.list')?.scrollTo(0, 20)
  expect(keeps('.list i')).toBe(true)
  sheet.remove()
})

test.each([
  [
    'a row in hand',
    400,
    (isDone: () => void) => (
      <SortableList items={['Row', 'Other']} keyOf={(row) => row} onMove={isDone}>
        {(row) => <p>{row}</p>}
      </SortableList>
    ),
  ],
  [
    'a list that is refreshed',
    0,
    (isDone: () => void) => (
      <ScrollView onRefresh={async () => isDone() ?? true}>
        <p>{'Row'}</p>
      </ScrollView>
    ),
  ],
])('%s does not take the sheet along', async (_, holdMs, content) => {
  const { sheets, navigator } = await renderSheets()
  const isDone = vi.fn()
  void sheets.showCustomModalBottomSheet(content(isDone), { title: 'Playlist', fixedHeight: 300 })
  await comeIn()
  await expect.poll(() => document.querySelector('[data-sortable], [data-pulls]')).not.toBeNull() // it can be dragged
  await drag(page.getByText('Row').element(), [0, 200], { holdMs })
  // Shows that the drag did reach the row or the list. Otherwise a drag that moved nothing at all
  // would pass too.
  await expect.poll(() => isDone.mock.calls).toHaveLength(1)
  expect(navigator.stack).toHaveLength(2)
})
