import { type EventTypes, type FullGestureState, type UserDragConfig, useDrag } from '@use-gesture/react'

export type DragState = Omit<FullGestureState<'drag'>, 'event'> & { event: EventTypes['drag'] }

interface Options extends UserDragConfig {
  /** Asked once, at the start: a view that has no use for a drag leaves it to those around it. */
  accepts: (drag: DragState) => boolean
  onDrag: (drag: DragState) => void
}

/** The movements that a view follows. The event comes to the innermost view first. */
const taken = new WeakSet<Event>()

/** A drag of a finger or the mouse, which of views that lie in each other only one gets. Taps stay clicks. */
export function useOwnDrag({ accepts, onDrag, ...config }: Options) {
  return useDrag(
    (drag) => {
      if (drag.tap || drag.memo === 'refused') return
      const event = 'nativeEvent' in drag.event ? (drag.event.nativeEvent as Event) : drag.event
      if (drag.first && (taken.has(event) || !accepts(drag))) {
        drag.cancel()
        return 'refused'
      }
      taken.add(event)
      onDrag(drag)
    },
    { filterTaps: true, pointer: { keys: false }, ...config },
  )
}
