import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SignIn } from '#/model/account/SignIn'
import { Dialogs } from '#/ui/dialog'
import { useGoHome } from './useGoHome'

/** What follows each sign-in. */
export function useArrival() {
  const sprintf = useSprintf()
  const signIn = useService(SignIn)
  const dialogs = useService(Dialogs)
  const goHome = useGoHome()
  return async () => {
    goHome()
    if (await signIn.isSomethingHidden())
      await dialogs.showNoticeDialog({
        message: sprintf(
          'What you collected before you signed in isn’t part of this account. It stays on this phone and shows again when you sign out.',
        ),
        positiveText: sprintf('Got it'),
      })
  }
}
