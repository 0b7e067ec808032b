import { createUseGesture, dragAction, pinchAction } from '@use-gesture/react'
import { useEffect, useRef } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'
import type { Off } from '#/base/Store'

const useGesture = createUseGesture([dragAction, pinchAction]) // smaller than the package's own, which has them all

/** A second tap within this time enlarges, so that a single one closes only after it. */
const doubleTapMs = 250
const enlarged = 2.5
const mostEnlarged = 5
const shortestSwipe = 60

type Point = readonly [x: number, y: number]

const within = (value: number, limit: number) => Math.min(limit, Math.max(-limit, value))

/** Two fingers or a double tap enlarge a photo, one finger moves it. A tap closes it, and a swipe up or down as long as it isn't enlarged. */
export function usePhotoZoom(onClose: () => void) {
  const clock = useService(Clock)
  const photo = useRef<HTMLImageElement>(null)
  const place = useRef({ scale: 1, x: 0, y: 0 })
  /** Calls the closing off that follows a first tap. */
  const tap = useRef<Off>(undefined)
  useEffect(() => () => tap.current?.(), [])

  function show(scale: number, x: number, y: number, isAnimated = false) {
    if (!photo.current) return
    const { offsetWidth, offsetHeight, style } = photo.current
    const limit = (size: number, room: number) => Math.max(0, (size * scale - room) / 2)
    const [right, down] = [within(x, limit(offsetWidth, innerWidth)), within(y, limit(offsetHeight, innerHeight))]
    place.current = { scale, x: right, y: down }
    style.transition = isAnimated ? 'transform 200ms' : ''
    style.transform = `translate(${right}px, ${down}px) scale(${scale})`
  }

  /** The point of the screen stays where it is. */
  function zoom(scale: number, [x, y]: Point, start = place.current, isAnimated = false) {
    const factor = scale / start.scale
    const [right, down] = [x - innerWidth / 2, y - innerHeight / 2]
    show(scale, right - (right - start.x) * factor, down - (down - start.y) * factor, isAnimated)
  }

  function finishTap(point: Point) {
    if (!tap.current) {
      tap.current = clock.after(doubleTapMs, onClose)
      return
    }
    tap.current()
    tap.current = undefined
    zoom(place.current.scale > 1 ? 1 : enlarged, point, place.current, true)
  }

  const bind = useGesture(
    {
      onPinch({ offset: [scale], origin, memo = place.current }) {
        zoom(scale, origin, memo)
        return memo
      },
      onDrag({ tap: isTap, pinching, last, offset: [x, y], movement: [right, down], xy }) {
        if (pinching) return
        if (isTap) finishTap(xy)
        else if (place.current.scale > 1) show(place.current.scale, x, y)
        else if (last && Math.abs(down) > Math.max(shortestSwipe, Math.abs(right))) onClose()
      },
    },
    {
      pinch: { scaleBounds: { min: 1, max: mostEnlarged }, from: () => [place.current.scale, 0] },
      drag: { filterTaps: true, from: () => [place.current.x, place.current.y] },
    },
  )
  return { photo, bind }
}
