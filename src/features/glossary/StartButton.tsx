import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import { Dialogs } from '#/ui/dialog'
import { Loading } from '#/ui/loading'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Button } from '#/ui/style'
import { Toasts } from '#/ui/toast'
import styles from './GlossaryStatsCard.module.css'

/** Begins with the words of the day or, once they are done, offers more. */
export function StartButton() {
  const sprintf = useSprintf()
  const learning = useService(LearningDay)
  const isReady = useStore(learning, ({ status }) => status === 'ready')
  const navigator = useService(Navigator)
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const { showToast } = useService(Toasts)
  const isOnTop = useIsOnTop()

  const open = () => void navigator.navigateTo('/word-learning')
  const start = async () => {
    if (learning.state.tasks.next()) return open()
    if (learning.canAddExtraBatch) {
      const wantsMore = await dialogs.showNoticeDialog({
        message: sprintf('Daily goal completed! Want to learn more?'),
        positiveText: sprintf('Learn More'),
        negativeText: sprintf('Cancel'),
      })
      if (!wantsMore) return
      const dialog = loading.showLoading()
      const hasWords = await learning.addExtraBatch().finally(() => dialog.close())
      if (!isOnTop()) return
      if (hasWords) return open()
      if (learning.canAddExtraBatch) return showToast(sprintf('Operation failed, please try again'))
    }
    await dialogs.showNoticeDialog({
      message: sprintf('No words available to learn now.'),
      positiveText: sprintf('I know'),
    })
  }
  return (
    <Button className={styles.start} disabled={!isReady} onClick={() => void start()}>
      {sprintf('Start')}
    </Button>
  )
}
