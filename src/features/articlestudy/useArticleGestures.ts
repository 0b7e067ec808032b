import { type MouseEvent, type PointerEvent, useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useLatest, useService } from '#/base/react'
import { type Scrubbing, swallowClick } from '#/ui/gesture'
import { ArticleGestures, type Touched, type TouchedPlace } from './ArticleGestures'

/** From the edge, a swipe is the phone's own way back. */
const edgePx = 24

interface Options {
  scrubbing: Scrubbing
  onTap: (place: TouchedPlace) => void
  onDoubleTap: (place: TouchedPlace) => void
  onLongPress: (place: TouchedPlace) => void
  onScroll: () => void
}

/**
 * Handlers for the page, which follow fingers and the mouse wherever they are on it. Sentences are marked with their
 * `data-sentence`, words in them with `data-part`, and what can be circled around with `data-wheel`.
 */
export function useArticleGestures(options: Options) {
  const clock = useService(Clock)
  const latest = useLatest(options)
  const [gestures] = useState(
    () =>
      new ArticleGestures(clock, {
        scrubbing: options.scrubbing,
        onTap: (place) => latest.current.onTap(place),
        onDoubleTap: (place) => latest.current.onDoubleTap(place),
        onLongPress(place) {
          swallowClick()
          latest.current.onLongPress(place)
        },
        onScroll: () => latest.current.onScroll(),
      }),
  )
  useEffect(() => () => gestures.close(), [gestures])

  return {
    onPointerDown(event: PointerEvent) {
      const { pointerId, button, clientX: x, clientY: y } = event
      if (button === 0) gestures.down(pointerId, { x, y }, describeTouched(event))
    },
    onPointerMove({ pointerId, clientX: x, clientY: y }: PointerEvent) {
      gestures.move(pointerId, { x, y })
    },
    onPointerUp({ pointerId }: PointerEvent) {
      if (gestures.isScrubbing) swallowClick()
      gestures.up(pointerId)
    },
    onPointerCancel({ pointerId }: PointerEvent) {
      gestures.cancel(pointerId)
    },
    onContextMenu(event: MouseEvent) {
      const place = findPlace(event.target)
      if (!place) return
      event.preventDefault()
      const { pointerType } = event.nativeEvent as globalThis.PointerEvent
      if (pointerType === 'touch')
        gestures.rest() // the phone's own patience was shorter
      else latest.current.onLongPress(place)
    },
  }
}

function describeTouched({ target, clientX, currentTarget }: PointerEvent): Touched {
  const { left, width } = currentTarget.getBoundingClientRect()
  const wheel = (target as Element).closest('[data-wheel]')?.getBoundingClientRect()
  return {
    place: findPlace(target),
    centre: wheel && { x: wheel.x + wheel.width / 2, y: wheel.y + wheel.height / 2 },
    isFree: clientX - left >= edgePx,
    width,
  }
}

/** The sentence and word there. Buttons in a sentence have their own ways. */
export function findPlace(target: EventTarget): TouchedPlace | undefined {
  const element = target as Element
  const sentence = element.closest<HTMLElement>('[data-sentence]')
  if (!sentence || element.closest('button')) return undefined
  const part = element.closest<HTMLElement>('[data-part]')
  return { index: Number(sentence.dataset.sentence), ...(part && { partIndex: Number(part.dataset.part) }) }
}
