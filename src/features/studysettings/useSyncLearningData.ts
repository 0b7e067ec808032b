import { logHandle } from '#/base/log'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningRepair } from '#/model/learning/LearningRepair'
import { Loading } from '#/ui/loading'
import { Toasts } from '#/ui/toast'

/** Fetches the learning data again while the learner waits, and says whether that succeeded. */
export function useSyncLearningData() {
  const sprintf = useSprintf()
  const loading = useService(Loading)
  const { showToast } = useService(Toasts)
  const dataSync = useService(LearningRepair)
  return async () => {
    const dialog = loading.showLoadingProgress(sprintf('Syncing learning data...'))
    const isDone = await dataSync.sync().catch((exception) => {
      logHandle(exception, 'Error syncing learning data')
      return false
    })
    dialog.close()
    showToast(isDone ? sprintf('Sync learning data success') : sprintf('Failed to sync learning data'))
  }
}
