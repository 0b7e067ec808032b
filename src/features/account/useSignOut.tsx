import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SignOut } from '#/model/account/SignOut'
import { Dialogs } from '#/ui/dialog'
import { Loading } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

/** Asks, sends what waits, and leaves the account. The page from which that is done closes. */
export function useSignOut() {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const navigator = useService(Navigator)
  const account = useService(SignOut)
  const { showToast } = useService(Toasts)

  const ask = (message: string) =>
    dialogs.showNoticeDialog({ message, positiveText: sprintf('Sign Out'), negativeText: sprintf('Cancel') })

  return async () => {
    const page = navigator.stack.at(-1)
    if (!(await ask(sprintf('Are you sure you want to quit your current account?')))) return
    const overlay = loading.showLoading()
    const isAllSent = await account.sendWhatWaits()
    if (!isAllSent) {
      overlay.close()
      const message = sprintf(
        'Some of your latest learning has not been sent yet. It stays on this phone and is sent when you sign in here again.',
      )
      if (!(await ask(message))) return
    }
    const refusal = await account.signOut()
    overlay.close()
    if (refusal !== undefined) return showToast(refusal)
    if (page) navigator.close(page.id)
  }
}
