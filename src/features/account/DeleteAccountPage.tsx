import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { SignOut } from '#/model/account/SignOut'
import { Button } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { Loading } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage, Modal } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import styles from './DeleteAccountPage.module.css'
import { useGoHome } from './useGoHome'

const lost = ['Your account information', 'Your saved materials', 'Your progress'] as const satisfies TextKey[]

/** Says what a deletion takes away, and asks once more. */
export function DeleteAccountPage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const account = useService(SignOut)
  const loading = useService(Loading)
  const { showToast } = useService(Toasts)
  const goHome = useGoHome()

  const deleteAccount = async () => {
    const dialog = navigator.open<boolean>({
      kind: 'popup',
      content: ({ close }) => <DeleteAccountDialog onAnswer={close} />,
    })
    if (!(await dialog.result)) return
    if (await loading.during(account.deleteAccount())) goHome()
    else showToast(sprintf('Failed to delete account'))
  }
  return (
    <BasePage title={sprintf('Delete Account')} leading={<BackIconPanel />}>
      <div className={styles.page}>
        <p className={styles.question}>
          {sprintf('Are you sure you want to delete your account?\nThis action cannot be undone.')}
        </p>
        <h2>{sprintf('Including:')}</h2>
        <ul>
          {lost.map((text) => (
            <li key={text}>{sprintf(text)}</li>
          ))}
        </ul>
        <Button variant="destructive" className={styles.delete} onClick={() => void deleteAccount()}>
          {sprintf('DELETE ACCOUNT')}
        </Button>
      </div>
    </BasePage>
  )
}

function DeleteAccountDialog({ onAnswer }: { onAnswer: (isConfirmed: boolean) => void }) {
  const sprintf = useSprintf()
  const title = sprintf('DELETE ACCOUNT')
  return (
    <Modal
      label={title}
      barrierColor="var(--dialog-barrier)"
      onTapOutside={() => onAnswer(false)}
      className={styles.dialog}
    >
      <span className={styles.sign}>
        <Icon name="danger" size={35} />
      </span>
      <h2>{title}</h2>
      <p className={styles.question}>
        {sprintf(
          'Are you sure you want to delete your current account?\nIf you delete this account, you will no longer be able to obtain the user name and identity information of this account.',
        )}
      </p>
      <div className={styles.buttons}>
        <Button variant="outlined" onClick={() => onAnswer(false)}>
          {sprintf('CANCEL')}
        </Button>
        <Button variant="destructive" onClick={() => onAnswer(true)}>
          {sprintf('account.DELETE')}
        </Button>
      </div>
    </Modal>
  )
}
