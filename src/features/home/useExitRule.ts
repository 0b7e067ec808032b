import { useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { useBackSteps } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

const patienceMs = 2000

/** The back key leaves the app only when it is pressed twice, so that nobody drops out by mistake. */
export function useExitRule() {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const { showToast } = useService(Toasts)
  const [isWarned, setIsWarned] = useState(false)
  // Nothing is left to go back to after the first press: the second one is the phone's own, which leaves the app.
  useBackSteps(isWarned ? 0 : 1, () => {
    showToast(sprintf('Press again to exit the application'))
    setIsWarned(true)
    clock.after(patienceMs, () => setIsWarned(false))
  })
}
