import { useEffect, useRef, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useBusy, useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AccountRepository } from '#/model/account/AccountRepository'
import { SignIn } from '#/model/account/SignIn'
import { Button, TextField } from '#/ui/controls'
import { Spinner } from '#/ui/loading'
import { Toasts } from '#/ui/toast'
import styles from './account.module.css'
import { FormPage } from './FormPage'
import { useArrival } from './useArrival'

const usualCodeLength = 5
const resendAfterSeconds = 60

interface EmailVerifyPageProps {
  email: string
  codeLength: number | null
  /** The code then confirms it, in place of signing in. */
  newPassword?: string
  /** The new password holds. */
  onPasswordSet?: () => void
}

/** Takes the code that was sent to an address. The last digit confirms it. */
export function EmailVerifyPage({ email, codeLength, newPassword, onPasswordSet }: EmailVerifyPageProps) {
  const sprintf = useSprintf()
  const signIn = useService(SignIn)
  const accounts = useService(AccountRepository)
  const { showToast } = useService(Toasts)
  const arrive = useArrival()
  const isMounted = useIsMounted()
  const length = codeLength ?? usualCodeLength
  const [code, setCode] = useState('')
  const [isBusy, setBusy] = useState(false)
  const isConfirming = useRef(false) // a press on the button may come with the last digit

  const confirm = async (text = code) => {
    if (isConfirming.current) return
    if (text.trim().length !== length) return showToast(sprintf('Please input a valid code'))
    isConfirming.current = true
    setBusy(true)
    const isRight = newPassword === undefined ? await signIn.byCode(email, text.trim()) : await setPassword(text.trim())
    isConfirming.current = false
    if (!isMounted.current) return
    if (!isRight) setBusy(false)
    else if (newPassword === undefined) void arrive()
    else {
      showToast(sprintf('Password set successfully'))
      onPasswordSet?.()
    }
  }
  const setPassword = async (text: string) => {
    const answer = await accounts.setLoginPassword(email, newPassword ?? '', text)
    return answer.ok && answer.value === true
  }
  return (
    <FormPage
      title={sprintf('Verify Email')}
      submitText={sprintf('Confirm')}
      isBusy={isBusy}
      onSubmit={() => void confirm()}
      after={<ResendButton email={email} />}
    >
      <div className={styles.explanation}>
        <p>{sprintf('Verification code sent')}</p>
        <p className={styles.address}>
          <bdi>{email}</bdi>
        </p>
      </div>
      <TextField
        className={styles.centred}
        inputMode="numeric"
        autoComplete="one-time-code"
        dir="ltr"
        autoFocus
        maxLength={length}
        hintText={sprintf('Please input code')}
        value={code}
        onChange={(text) => {
          setCode(text)
          if (text.length === length) void confirm(text)
        }}
      />
    </FormPage>
  )
}

/** E-mails need a moment: another code can be had after a minute. */
function ResendButton({ email }: { email: string }) {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const signIn = useService(SignIn)
  const [seconds, setSeconds] = useState(resendAfterSeconds)
  const [isSending, whileSending] = useBusy()
  const isWaiting = seconds > 0
  useEffect(() => {
    if (isWaiting) return clock.every(1000, () => setSeconds((left) => Math.max(0, left - 1)))
  }, [clock, isWaiting])

  const resend = async () => {
    if (await whileSending(signIn.sendCode(email))) setSeconds(resendAfterSeconds)
  }
  if (isSending) return <Spinner size={16} label={sprintf('Loading...')} />
  return (
    <Button variant="text" className={styles.resend} disabled={isWaiting} onClick={() => void resend()}>
      {isWaiting ? sprintf('Resend code %s', `(${seconds})`) : sprintf('Resend code')}
    </Button>
  )
}
