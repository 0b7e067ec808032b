export { swallowClick } from './swallowClick'
export { useLongPress } from './useLongPress'
export { useOwnDrag } from './useOwnDrag'
export { flickSpeed, useSidewaysDrag } from './useSidewaysDrag'
