import { useLayoutEffect } from 'react'
import { useService } from '#/base/react'
import {
  type StudyActivityType,
  type StudyResourceType,
  StudySessionService,
} from '#/model/studytime/StudySessionService'
import { useIsSeen } from './useIsSeen'

/**
 * Counts the time for which the page that calls it lies on top, without a page or a pop-up over it, while the app is seen.
 *
 * @param resourceId what the learner studies there; nothing while it isn't loaded yet, or when the learner has finished.
 * @param isHeard whether the page is a player that is heard: it goes on without being seen.
 */
export function useStudySession(
  activityType: StudyActivityType,
  resourceId: string | null | undefined,
  resourceType: StudyResourceType,
  { isHeard = false } = {},
) {
  const service = useService(StudySessionService)
  const isSeen = useIsSeen({ isHeard })

  // On a busy phone, other effects come later than what the learner sees and works with.
  useLayoutEffect(() => {
    if (!isSeen || !resourceId) return
    const sessionId = service.startSession(activityType, resourceId, resourceType)
    return () => {
      if (service.currentSessionId === sessionId) service.endSession()
    }
  }, [service, isSeen, activityType, resourceId, resourceType])
}
