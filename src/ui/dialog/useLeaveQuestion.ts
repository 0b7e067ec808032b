import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Navigator, useBackSteps, useRoute } from '#/ui/navigator'
import { Dialogs } from './Dialogs'

/** For a page on which much is changed before it is saved: who leaves it meanwhile is asked whether all that may go. */
export function useLeaveQuestion(isChanged: boolean) {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const [isAsking, setAsking] = useState(false)
  const ask = async () => {
    setAsking(true)
    const isSure = await dialogs.showNoticeDialog({
      message: sprintf('Your changes aren’t saved yet.'),
      positiveText: sprintf('Leave'),
      negativeText: sprintf('CANCEL'),
      isDestructive: true,
    })
    setAsking(false) // the next time, it is asked again
    if (isSure) navigator.close(id)
  }
  useBackSteps(isChanged && !isAsking ? 1 : 0, () => void ask(), { isQuestion: true })
}
