import { lineDirection } from './lineDirection'
import { useOwnDrag } from './useOwnDrag'

/** Lengths are positive towards the end of the line: rightwards, in Arabic and the like leftwards. */
interface SidewaysDrag {
  readonly isLast: boolean
  /** How far the finger has moved since it went down. */
  readonly distance: number
  /** Its speed in pixels per millisecond; nearly 0 when it rested before it was lifted. */
  readonly velocity: number
}

/** The speed from which a flick counts, however short it is. */
export const flickSpeed = 0.3

interface Options {
  isEnabled: boolean
  accepts?: (distance: number) => boolean
  onDrag: (drag: SidewaysDrag) => void
}

/** Follows a finger or the mouse sideways, while up and down still scrolls. The element needs `touch-action: pan-y`. */
export function useSidewaysDrag({ isEnabled, accepts = () => true, onDrag }: Options) {
  const towardsEnd = (element: EventTarget | null) => (element instanceof Element ? lineDirection(element) : 1)
  return useOwnDrag({
    axis: 'x',
    enabled: isEnabled,
    accepts: ({ movement: [x], currentTarget }) => accepts(x * towardsEnd(currentTarget)),
    onDrag({ last, canceled, movement: [x], velocity: [speed], direction: [way], currentTarget }) {
      const line = towardsEnd(currentTarget)
      onDrag({ isLast: last, distance: x * line, velocity: canceled ? 0 : speed * way * line })
    },
  })
}
