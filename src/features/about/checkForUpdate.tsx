import type { Services } from '#/base/Services'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { AppUpgrade } from '#/model/upgrade/AppUpgrade'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

const routeName = 'update'

/** Offers a newer version. @param isDriving the learner has asked for it, and gets an answer in any case. */
export async function checkForUpdate({ get }: Services, { isDriving = false } = {}): Promise<void> {
  const answer = await get(AppUpgrade).check({ isDriving })
  if (!answer) return
  if (typeof answer === 'string') {
    const { sprintf } = get(AppLocalizations).state
    const texts = {
      latest: sprintf('Currently the latest version'),
      unavailable: sprintf('Update package is not available, please try again later'),
    }
    if (isDriving) get(Toasts).showToast(texts[answer])
    return
  }
  const { UpdateDialog } = await import('./UpdateDialog')
  const navigator = get(Navigator)
  if (navigator.stack.some(({ settings }) => settings.name === routeName)) return
  navigator.open<void>({
    kind: 'popup',
    settings: { name: routeName },
    isHeld: true,
    content: ({ close }) => <UpdateDialog update={answer} onClose={close} />,
  })
}
