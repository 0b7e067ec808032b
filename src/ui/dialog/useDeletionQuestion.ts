import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Dialogs } from './Dialogs'

/** Asks before something is gone for good. True when the learner wants that. */
export function useDeletionQuestion() {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  return (message: string, positiveText = sprintf('DELETE')): Promise<boolean> =>
    dialogs.showNoticeDialog({
      message,
      positiveText,
      negativeText: sprintf('CANCEL'),
      isDestructive: true,
    })
}
