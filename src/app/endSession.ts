import type { Services } from '#/base/Services'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { UserProvider } from '#/model/profile/UserProvider'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

/**
 * The server has ended the session, as it does when the learner sets a password on another phone. The device then gets its
 * own account back, with other words: whatever a learner was busy with is closed first, so that nobody goes on with it as
 * somebody else. What they did up to now waits on this phone for them.
 */
export async function endSession(services: Services): Promise<void> {
  const { get } = services
  const message = get(AppLocalizations).state.sprintf('Your session has expired. Please log in again.')
  const isOfLearner = get(ProfileStore).isUserLogin
  if (isOfLearner) void get(Navigator).navigateTo('/home', { clearStack: true })
  else get(Toasts).showToast(message) // the same account goes on
  const signedOut = get(UserProvider).signOut()
  if (isOfLearner) void askToSignIn(services, message)
  return signedOut
}

async function askToSignIn({ get }: Services, message: string) {
  const { Dialogs } = await import('#/ui/dialog/Dialogs')
  const { sprintf } = get(AppLocalizations).state
  const wantsTo = await get(Dialogs).showNoticeDialog({
    message,
    positiveText: sprintf('Login'),
    negativeText: sprintf('Cancel'),
  })
  if (wantsTo) void get(Navigator).navigateTo('/login')
}
