import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { createSilence } from '#/platform/createSilence'
import { Device } from '#/platform/Device'
import { FakeMediaControls, MediaControls } from '#/platform/MediaControls'
import { drag, tap } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { VideoPlayerUI } from './VideoPlayerUI'

/** The player, at rest: whether it may start by itself depends on the taps before. */
async function open(source: Blob) {
  const { navigator, services, clock } = await renderStack('The page below')
  // Browsers play nothing before the first real click. At the place of the next one they would pass for a double tap.
  await userEvent.click(document.body, { position: { x: 5, y: 5 } })
  services
    .add(Clock, () => clock)
    .add(Device, () => ({ network: 'wifi', onNetwork: () => () => {} }) as unknown as Device)
    .add(MediaControls, () => new FakeMediaControls())
  navigator.open({
    transition: 'fade',
    content: ({ close }) => <VideoPlayerUI source={source} onBack={() => close()} />,
  })
  const player = page.getByTestId('video')
  const area = page.getByRole('button', { name: 'Show or hide the controls' })
  const video = () => player.element().querySelector('video') as HTMLVideoElement
  await expect.element(player).not.toHaveAttribute('data-status', 'loading')
  video().pause()
  await expect.element(player).not.toHaveAttribute('data-status', 'playing')
  const showBars = async () => {
    await area.click() // ends when the page has heard it, unlike a touch
    await clock.advance(250)
    await expect.element(page.getByRole('button', { name: 'Full screen' })).toBeVisible()
  }
  return { navigator, clock, player, area, video, showBars }
}

const button = (name: string) => page.getByRole('button', { name, exact: true })

test('a double tap plays and pauses; a drag and the slider seek', async () => {
  const { player, area, video, showBars } = await open(createSilence(60))
  // The film may just be starting by itself, which turns the meaning of a first double tap.
  const tapUntil = (status: string) =>
    expect
      .poll(
        async () => {
          const now = player.element().getAttribute('data-status')
          if (now !== status) await tap(area.element(), 2)
          return now
        },
        { interval: 1000 },
      )
      .toBe(status)
  await tapUntil('playing')
  await tapUntil('paused')

  video().currentTime = 0
  await drag(area.element(), [innerWidth / 4, 0])
  await expect.poll(() => video().currentTime).toBeCloseTo(15, 5)
  await drag(area.element(), [-innerWidth / 2 + 1, 0])
  await expect.poll(() => video().currentTime).toBe(0)

  await showBars()
  await expect.element(page.getByText('00:00/01:00')).toBeVisible()
  page.getByRole('slider', { name: 'Position' }).element().focus()
  await userEvent.keyboard('{End}')
  await expect.poll(() => video().currentTime).toBe(0) // at its end it goes back to the start
  await expect.element(player).toHaveAttribute('data-status', 'paused')
})

test('the bars wait for who reaches them by the keyboard', async () => {
  const { clock, area } = await open(createSilence(60))
  area.element().focus()
  await userEvent.keyboard('{Enter}')
  await clock.advance(250)
  await expect.element(button('Full screen')).toBeVisible()
  await userEvent.keyboard('{Tab}{Tab}{Enter}') // past the way back
  await clock.advance(10_000)
  await expect.element(button('Pause')).toHaveFocus()
  area.element().focus()
  await userEvent.keyboard('{Enter}')
  await clock.advance(250)
  await clock.advance(500)
  await expect.element(button('Full screen')).not.toBeInTheDocument()
})

test('full screen turns the player alone, and the way back turns it first', async () => {
  const { navigator, player, showBars } = await open(createSilence(60))
  await showBars()
  await button('Full screen').click()
  const box = () => player.element().getBoundingClientRect()
  const app = () => document.querySelector('#app')?.getBoundingClientRect()
  const before = app()
  await expect.poll(() => [Math.round(box().width), Math.round(box().height)]).toEqual([innerWidth, innerHeight])
  expect(player.element().clientWidth).toBe(innerHeight)
  expect(app()).toEqual(before)
  await button('Back').click()
  await expect.poll(() => player.element().clientWidth).toBe(innerWidth)
  expect(navigator.stack).toHaveLength(2)
  await button('Back').click()
  await expect.poll(() => navigator.stack.length).toBe(1)
})

test('a film of unknown length has no slider', async () => {
  const duration = vi.spyOn(HTMLMediaElement.prototype, 'duration', 'get').mockReturnValue(Number.POSITIVE_INFINITY)
  onTestFinished(() => duration.mockRestore())
  const { showBars } = await open(createSilence(60))
  await showBars()
  await expect.element(button('Full screen')).toBeVisible()
  expect(page.getByRole('slider').elements()).toHaveLength(0)
})

test('a film that cannot be read says so, below the dialogs of its page', async () => {
  const { navigator, player } = await open(new Blob(['no film']))
  await expect.element(page.getByText('Loading error')).toBeVisible()
  navigator.open({ kind: 'popup', content: <p style={{ blockSize: '100%', margin: 0 }}>{'A question'}</p> })
  await expect.element(page.getByText('A question')).toBeVisible()
  expect(document.elementFromPoint(innerWidth / 2, innerHeight / 2)).toBe(page.getByText('A question').element())
  expect(player.element().closest('[inert]')).not.toBeNull()
})
