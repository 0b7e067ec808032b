import { useEffect } from 'react'
import { type DragState, useOwnDrag } from '#/ui/gesture'

/** What the element needs that is pulled. */
export type PullHandlers = ReturnType<ReturnType<typeof useOwnDrag>>

interface PullGestureProps {
  accepts: (drag: DragState) => boolean
  onDrag: (drag: DragState) => void
  onReady: (getHandlers: () => PullHandlers) => void
}

/** The gesture of a `ScrollView`, apart from it: the first screen doesn't wait for the library. */
export function PullGesture({ accepts, onDrag, onReady }: PullGestureProps) {
  const getHandlers = useOwnDrag({ axis: 'y', accepts, onDrag })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first one gives the newest handlers, too
  useEffect(() => void onReady(getHandlers), [])
  return null
}
