import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import { Loading } from '#/ui/loading'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

/**
 * Opens more words on a day that is done. Whoever doesn't wait for them is left in peace.
 *
 * @returns false when there are none, which the learner has been told.
 */
export function useLearnMore() {
  const sprintf = useSprintf()
  const learning = useService(LearningDay)
  const loading = useService(Loading)
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const isOnTop = useIsOnTop()
  return async ({ replace = false } = {}): Promise<boolean> => {
    const add = async () => {
      if (learning.state.status !== 'ready') await learning.refreshData() // the page still shows the last look
      return learning.addExtraBatch()
    }
    const hasWords = await loading.during(add())
    if (!isOnTop()) return true
    if (hasWords) void navigator.navigateTo('/word-learning', { replace })
    else
      showToast(
        sprintf(learning.canAddExtraBatch ? 'Operation failed, please try again' : 'No words available to learn now.'),
      )
    return hasWords || learning.canAddExtraBatch
  }
}
