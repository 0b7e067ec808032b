import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'
import { swallowClick } from './swallowClick'

/** How far a finger may slip while it rests. */
const slopPx = 18

interface Press {
  readonly x: number
  readonly y: number
  /** Calls the waiting off. */
  readonly end: () => void
  readonly becomeLong: () => void
}

/**
 * Handlers for an element that reacts when a finger or the mouse rests on something in it for half a second, and to the
 * key and the mouse button that open menus. The tap that began as a long press reaches nobody.
 *
 * @param onLongPress gets what the finger rests on, and where, in pixels from the top of the screen.
 */
export function useLongPress(onLongPress: (target: EventTarget, y: number) => void) {
  const clock = useService(Clock)
  const press = useRef<Press>(undefined)
  const end = () => {
    press.current?.end()
    press.current = undefined
  }
  useEffect(() => () => press.current?.end(), [])

  return {
    onPointerDown({ target, button, clientX: x, clientY: y }: PointerEvent) {
      end()
      if (button !== 0) return
      const becomeLong = () => {
        end()
        swallowClick()
        onLongPress(target, y)
      }
      press.current = { x, y, end: clock.after(500, becomeLong), becomeLong }
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const start = press.current
      if (start && Math.hypot(clientX - start.x, clientY - start.y) > slopPx) end()
    },
    onPointerUp: end,
    onPointerLeave: end,
    onPointerCancel: end, // the browser has taken the finger over, to scroll
    onContextMenu(event: MouseEvent) {
      event.preventDefault()
      const { pointerType } = event.nativeEvent as globalThis.PointerEvent
      if (pointerType === 'touch')
        press.current?.becomeLong() // the phone's own patience was shorter
      else onLongPress(event.target, event.clientY)
    },
  }
}
