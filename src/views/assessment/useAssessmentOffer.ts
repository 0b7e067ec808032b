import { useEffect } from 'react'
import { useBusy, useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import {
  type AssessmentOffer,
  AssessmentOffers,
  type AssessmentPlace,
  getOfferAction,
} from '#/model/assessment/AssessmentOffers'
import { WordAssessmentIntroStore } from '#/model/assessment/WordAssessmentIntroStore'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { Navigator, useIsOnTop, useRouteEvents } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

/**
 * What there is to test here; looked up again when the page comes back into sight. Undefined until it is known, null when
 * the learner wants no tests.
 *
 * @param revision another one has it looked up again, too.
 */
export function useAssessmentOffer({ userGlossaryBookId, sourceCompletionLogId }: AssessmentPlace, revision = 0) {
  const offers = useService(AssessmentOffers)
  const isEnabled = useStore(useService(StudySettingsService), (settings) => settings.assessmentEnabled)
  const key = AssessmentOffers.keyOf({ userGlossaryBookId, sourceCompletionLogId })
  const offer = useStore(offers, (state) => state.offers.get(key))
  const load = () => {
    if (isEnabled && key) void offers.load({ userGlossaryBookId, sourceCompletionLogId })
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the place
  useEffect(() => void load(), [isEnabled, key, revision])
  useRouteEvents({ didPopNext: load })
  return isEnabled ? offer : null
}

/** One thing at a time; what fails says so. */
export function useAssessmentAction() {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const isOpen = useIsMounted()
  const [isBusy, whileBusy] = useBusy()
  /** @param action false when it couldn't be done. */
  const run = async (action: () => Promise<boolean>) => {
    if (isBusy) return
    const isDone = await whileBusy(action())
    if (!isDone && isOpen.current) showToast(sprintf('Assessment unavailable'))
  }
  return { isBusy, run }
}

/** Takes the learner to the test: an open one, a new one, or the result of the last. False when there is none. */
export function useOpenAssessment() {
  const navigator = useService(Navigator)
  const offers = useService(AssessmentOffers)
  const intro = useService(WordAssessmentIntroStore)
  const isOnTop = useIsOnTop()
  return async (place: AssessmentPlace, offer: AssessmentOffer): Promise<boolean> => {
    if (getOfferAction(offer) === 'start' && intro.shouldShow) {
      const address = `/glossary/assessment-rules?batch_size=${offer.batch.length}&is_guide=true`
      if (!(await navigator.navigateTo(address))) return true
      intro.markSeen()
    }
    const test = await offers.start(place)
    if (test && isOnTop()) void navigator.navigateTo(addressOfAssessment(test.session.id, place))
    return test !== undefined
  }
}

export function addressOfAssessment(sessionId: string, { sourceCompletionLogId }: AssessmentPlace): string {
  const query = { session_id: sessionId, ...(sourceCompletionLogId && { log_id: sourceCompletionLogId }) }
  return `/glossary/assessment?${new URLSearchParams(query)}`
}
