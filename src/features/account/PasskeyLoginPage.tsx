import { useState } from 'react'
import { useIsMounted, useService } from '#/base/react'
import { isUserName } from '#/base/text/patterns'
import { useSprintf } from '#/i18n/react'
import { AccountRepository } from '#/model/account/AccountRepository'
import { SignIn } from '#/model/account/SignIn'
import { TextField } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { Loading } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import styles from './account.module.css'
import { EmailLoginPage } from './EmailLoginPage'
import { FormPage } from './FormPage'
import { useArrival } from './useArrival'

/** Signs in with a user name and a passkey. */
export function PasskeyLoginPage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const accounts = useService(AccountRepository)
  const signIn = useService(SignIn)
  const { showToast } = useService(Toasts)
  const arrive = useArrival()
  const isMounted = useIsMounted()
  const [text, setText] = useState('')

  const goOn = async () => {
    const name = text.trim()
    if (!name) return
    if (!isUserName(name)) return showToast(sprintf('Invalid username (3-16 chars, no special chars)'))
    const found = await loading.during(accounts.passkeyLoginWithCheckUserName(name.toLowerCase()))
    if (!isMounted.current || !found.ok) return
    if (!found.value) return offerEmail()
    // Whoever wanted a new account learns that the name is taken.
    if (found.value.rawIds.length === 0) return showToast(sprintf('Username already exists'))
    const answer = await signIn.byPasskey(found.value.rawIds)
    if (!isMounted.current || !answer) return
    if (answer.verified) void arrive()
    else showToast(sprintf('Authentication failed'))
  }
  const offerEmail = async () => {
    const isWanted = await dialogs.showNoticeDialog({
      message: sprintf('Username not found. Please sign in with your email.'),
      positiveText: sprintf('By Email'),
      negativeText: sprintf('Cancel'),
    })
    if (isWanted) void navigator.popAndPushNewPage(<EmailLoginPage />)
  }
  return (
    <FormPage
      title={sprintf('Verify Username')}
      submitText={sprintf('step.Next')}
      isBusy={false}
      onSubmit={() => void goOn()}
    >
      <p className={styles.explanation}>
        {sprintf(
          'Please enter your username. Be sure to remember it, as the username is the unique identifier for your account.',
        )}
      </p>
      <TextField
        className={styles.centred}
        autoComplete="username webauthn"
        autoCapitalize="none"
        dir="ltr"
        autoFocus
        enterKeyHint="next"
        hintText={sprintf('Please input username')}
        value={text}
        onChange={setText}
      />
    </FormPage>
  )
}
