import { useState } from 'react'
import { useService } from '#/base/react'
import { isEmail } from '#/base/text/patterns'
import { useSprintf } from '#/i18n/react'
import { SignIn } from '#/model/account/SignIn'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { TextField } from '#/ui/controls'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import styles from './account.module.css'
import { EmailVerifyPage } from './EmailVerifyPage'
import { FormPage } from './FormPage'
import { LoginPasswordPage } from './LoginPasswordPage'
import { useArrival } from './useArrival'

/**
 * Asks for the address; what follows depends on the account.
 *
 * @param isBindEmail gives the account in use an address, which always takes a code.
 */
export function EmailLoginPage({ isBindEmail = false }: { isBindEmail?: boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const signIn = useService(SignIn)
  const profile = useService(ProfileStore)
  const { showToast } = useService(Toasts)
  const arrive = useArrival()
  const isOnTop = useIsOnTop()
  const [text, setText] = useState(profile.state.latestLoggedInEmail ?? '')
  const [isBusy, setBusy] = useState(false)

  const goOn = async () => {
    const email = text.trim()
    if (!email) return
    if (!isEmail(email)) return showToast(sprintf('Please input a valid email address'))
    setBusy(true)
    const next = await (isBindEmail ? signIn.sendCode(email) : signIn.begin(email, isOnTop))
    if (next?.kind === 'signedIn') return void arrive() // also from below the offer of an update
    if (!isOnTop()) return setBusy(false)
    if (next?.kind === 'password') void navigator.popAndPushNewPage(<LoginPasswordPage email={email} mode="login" />)
    else if (next) void navigator.popAndPushNewPage(<EmailVerifyPage email={email} codeLength={next.codeLength} />)
    else setBusy(false)
  }
  return (
    <FormPage
      title={sprintf('Verify Email')}
      submitText={sprintf('step.Next')}
      isBusy={isBusy}
      onSubmit={() => void goOn()}
    >
      <TextField
        className={styles.centred}
        type="email"
        name="email"
        autoComplete="email"
        dir="ltr"
        autoFocus
        enterKeyHint="next"
        hintText={sprintf('Please input email address')}
        value={text}
        onChange={setText}
      />
    </FormPage>
  )
}
