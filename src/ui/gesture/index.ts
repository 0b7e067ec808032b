export { swallowClick } from './swallowClick'
export { useLongPress } from './useLongPress'
export { type DragState, useOwnDrag } from './useOwnDrag'
export { flickSpeed, useSidewaysDrag } from './useSidewaysDrag'
