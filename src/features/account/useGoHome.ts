import { useService } from '#/base/react'
import { Navigator } from '#/ui/navigator'

/** After each sign-in and after the end of an account: nothing of what was open belongs to the learner any more. */
export function useGoHome() {
  const navigator = useService(Navigator)
  return () => void navigator.navigateTo('/home', { clearStack: true })
}
