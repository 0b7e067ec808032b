import { useSyncExternalStore } from 'react'
import { useService, useStore } from '#/base/react'
import { Device } from '#/platform/Device'
import { Navigator, useIsOnTop } from '#/ui/navigator'

/**
 * Whether the page that calls it lies on top, without a page or a pop-up over it, while the app is seen. A player that is
 * heard needn’t be seen.
 */
export function useIsSeen({ isHeard = false } = {}): boolean {
  const device = useService(Device)
  const isOnTop = useStore(useService(Navigator), useIsOnTop())
  const isInForeground = useSyncExternalStore(device.onState, () => device.state === 'resumed')
  return isOnTop && (isInForeground || isHeard)
}
