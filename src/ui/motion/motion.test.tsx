import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { AudioAnimationWidget } from './AudioAnimationWidget'
import { CustomInkWell } from './CustomInkWell'
import { FavoriteIcon } from './FavoriteIcon'

const motionOf = (name: string) => page.getByRole('button', { name }).element().getAnimations({ subtree: true })

function Voice() {
  const [taps, setTaps] = useState(0)
  return <AudioAnimationWidget state="playing" text={`Played ${taps} times`} onTap={() => setTaps(taps + 1)} />
}

test('the waves of a playing sound go on when the page draws again', async () => {
  await renderStack(<Voice />)
  const before = motionOf('Played 0 times')
  expect(before).toHaveLength(3)
  await page.getByRole('button').click()
  expect(motionOf('Played 1 times').map((motion, frame) => motion === before[frame])).toEqual([true, true, true])
})

/** Asks the heart for its animation and lets that make the change, as pages do. */
function Sentence({ onChange }: { onChange: (isFavorite: boolean) => void }) {
  const [isFavorite, setFavorite] = useState(true)
  const [trigger, setTrigger] = useState(0)
  const change = () => {
    onChange(!isFavorite)
    setFavorite(!isFavorite)
  }
  return (
    <FavoriteIcon
      isFavorite={isFavorite}
      animationTrigger={trigger}
      onAnimationStart={change}
      onTap={() => setTrigger(trigger + 1)}
    />
  )
}

test('each tap on a heart makes its change once, and a removed one stays filled until it has shrunk', async () => {
  const onChange = vi.fn()
  await renderStack(<Sentence onChange={onChange} />)
  const heart = page.getByRole('button', { name: 'Favorite' })
  const isFilled = () => heart.element().hasAttribute('data-filled')
  const filledAtTap: boolean[] = []
  const watch = () => filledAtTap.push(isFilled())
  window.addEventListener('click', watch)
  onTestFinished(() => window.removeEventListener('click', watch))
  await heart.click()
  await expect.poll(isFilled).toBe(false)
  await heart.click()
  await expect.poll(() => filledAtTap).toEqual([true, true])
  expect(onChange.mock.calls).toEqual([[false], [true]])
})

test('a heart that only shows leaves the tap to its row', async () => {
  const onTap = vi.fn()
  await renderStack(
    // biome-ignore lint/a11y: stands for a row that is tapped as a whole
    <div onClick={onTap}>
      <FavoriteIcon isFavorite animationTrigger={0} />
    </div>,
  )
  await page.getByRole('button', { name: 'Favorite' }).click({ force: true })
  await expect.poll(() => onTap.mock.calls).toHaveLength(1)
})

test('a ripple answers the finger and is taken back when that scrolls', async () => {
  await renderStack(
    <div style={{ blockSize: 300, overflow: 'auto' }}>
      <CustomInkWell onTap={() => {}}>{'English'}</CustomInkWell>
      <div style={{ blockSize: 1000 }} />
    </div>,
  )
  const button = page.getByRole('button').element()
  const ripples: number[] = []
  for (const type of ['pointerdown', 'pointercancel'])
    window.addEventListener(type, () => ripples.push(motionOf('English').length), { once: true })
  await drag(button, [0, -30])
  await expect.poll(() => ripples).toEqual([1, 0])
})
