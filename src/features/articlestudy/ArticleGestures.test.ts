import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Scrubbing } from '#/ui/gesture'
import { ArticleGestures, type Touched } from './ArticleGestures'
import { formatPlaybackTime } from './SeekTimeCard'

const place = { index: 2, partIndex: 1 }
const onText: Touched = { place, isFree: true, width: 390 }
const onWheel: Touched = { centre: { x: 0, y: 0 }, isFree: true, width: 390 }

function touch(positionMs = 0, durationMs: number | undefined = 90_000) {
  const clock = new FakeClock()
  const told: unknown[] = []
  const article = { positionMs, durationMs, seek: (to: number) => void told.push(`seek ${to}`) }
  const scrubbing = new Scrubbing(article)
  const gestures = new ArticleGestures(clock, {
    scrubbing,
    onTap: ({ index }) => told.push(`tap ${index}`),
    onDoubleTap: ({ index }) => told.push(`double tap ${index}`),
    onLongPress: ({ partIndex }) => told.push(`long press on word ${partIndex}`),
    onScroll: () => told.push('scroll'),
  })
  const draw = (touched: Touched, points: readonly (readonly [x: number, y: number])[]) => {
    const [[x, y] = [0, 0], ...others] = points
    gestures.down(1, { x, y }, touched)
    for (const [x, y] of others) gestures.move(1, { x, y })
  }
  return { clock, told, article, scrubbing, gestures, draw }
}

test('one tap, two taps and a finger that rests are three things', async () => {
  const { clock, told, gestures, draw } = touch()
  const tap = (index = 2, y = 100) => {
    draw({ ...onText, place: { index } }, [
      [100, y],
      [105, y - 5],
    ])
    gestures.up(1)
  }
  tap()
  await clock.advance(249)
  expect(told).toEqual([])
  await clock.advance(1)
  tap()
  await clock.advance(200)
  tap()
  await clock.advance(1000)
  expect(told.splice(0)).toEqual(['tap 2', 'double tap 2'])

  tap(3)
  tap(4, 170) // another sentence: the learner has thought better of it
  await clock.advance(1000)
  expect(told.splice(0)).toEqual(['tap 4'])

  tap(3)
  tap(4) // the text has moved under the finger
  await clock.advance(1000)
  expect(told.splice(0)).toEqual(['double tap 3'])

  draw(onText, [[100, 100]])
  await clock.advance(500)
  gestures.up(1)
  await clock.advance(1000)
  expect(told).toEqual(['long press on word 1'])
})

test.each([
  [
    '17 pixels aside are nothing yet',
    onText,
    [
      [100, 100],
      [117, 105],
    ],
    undefined,
  ],
  [
    'a third of the length for a whole width',
    onText,
    [
      [0, 100],
      [200, 100],
      [390, 110],
    ],
    40_000,
  ],
  [
    'back beyond the beginning',
    onText,
    [
      [390, 100],
      [0, 100],
    ],
    0,
  ],
  [
    'a finger that went down first',
    onText,
    [
      [100, 100],
      [110, 120],
      [300, 120],
    ],
    undefined,
  ],
  [
    'from the edge of the phone',
    { ...onText, isFree: false },
    [
      [10, 100],
      [200, 100],
    ],
    undefined,
  ],
] as const)('a swipe: %s', async (_, touched, points, soughtMs) => {
  const { clock, told, scrubbing, gestures, draw } = touch(10_000)
  draw(touched, points)
  expect(scrubbing.state.by && scrubbing.state.positionMs).toBe(soughtMs)
  gestures.down(2, { x: 0, y: 0 }, onText) // a second finger changes nothing
  gestures.up(2)
  gestures.up(1)
  await clock.advance(1000)
  expect(told.filter((what) => what !== 'tap 2')).toEqual(soughtMs === undefined ? [] : [`seek ${soughtMs}`])
})

/** The points of a circle; whole turns, clockwise. */
const circle = (turns: number) =>
  Array.from({ length: Math.abs(turns) * 12 + 1 }, (_, step) => {
    const angle = (Math.sign(turns) * step * Math.PI) / 6
    return [Math.cos(angle) * 40, Math.sin(angle) * 40] as const
  })

test.each([
  ['one turn is a third of the article', circle(1), 30_000],
  ['no turn goes beyond the end', circle(4), 90_000],
  ['none goes before the beginning', circle(-1), 0],
  ['what is turned too far is turned back', [...circle(4), ...circle(-2)], 60_000],
  ['from the very middle there is no direction', [[5, 0], ...circle(1)], undefined],
] as const)('circles around the play button: %s', (_, points, soughtMs) => {
  const { told, gestures, draw } = touch()
  draw(onWheel, points)
  gestures.up(1)
  expect(told).toEqual(soughtMs === undefined ? [] : [`seek ${soughtMs}`])
})

test('the browser takes a finger over to scroll, and an article without a length is not gone through', async () => {
  const { clock, told, article, gestures, draw, scrubbing } = touch()
  draw(onText, [
    [100, 100],
    [102, 140],
  ])
  gestures.cancel(1)
  draw(onText, [
    [100, 100],
    [200, 100],
  ])
  gestures.cancel(1)
  expect(scrubbing.state.by).toBeUndefined()
  article.durationMs = undefined as unknown as number
  draw(onText, [
    [100, 100],
    [200, 100],
  ])
  gestures.up(1)
  await clock.advance(1000)
  expect(told).toEqual(['scroll'])
})

test.each([
  [65_000, '1:05'],
  [3_725_900, '1:02:05'],
  [-1, '0:00'],
])('%i ms are shown as %s', (durationMs, text) => expect(formatPlaybackTime(durationMs)).toBe(text))
