import { useLayoutEffect, useSyncExternalStore } from 'react'
import { useService, useStore } from '#/base/react'
import {
  type StudyActivityType,
  type StudyResourceType,
  StudySessionService,
} from '#/model/studytime/StudySessionService'
import { Device } from '#/platform/Device'
import { Navigator, useIsOnTop } from '#/ui/navigator'

/**
 * Counts the time for which the page that calls it lies on top, without a page or a pop-up over it, while the app is seen.
 *
 * @param resourceId what the learner studies there; nothing while it isn't loaded yet, or when the learner has finished.
 */
export function useStudySession(
  activityType: StudyActivityType,
  resourceId: string | null | undefined,
  resourceType: StudyResourceType,
) {
  const service = useService(StudySessionService)
  const device = useService(Device)
  const isOnTop = useStore(useService(Navigator), useIsOnTop())
  const isInForeground = useSyncExternalStore(device.onState, () => device.state === 'resumed')

  // On a busy phone, other effects come later than what the learner sees and works with.
  useLayoutEffect(() => {
    if (!isOnTop || !isInForeground || !resourceId) return
    const sessionId = service.startSession(activityType, resourceId, resourceType)
    return () => {
      if (service.currentSessionId === sessionId) service.endSession()
    }
  }, [service, isOnTop, isInForeground, activityType, resourceId, resourceType])
}
