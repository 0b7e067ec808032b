import { useStore } from '#/base/react'
import { ValueStore } from '#/base/Store'
import { useSprintf } from '#/i18n/react'
import { Spinner } from '#/ui/loading'
import { Modal } from '#/ui/page'
import styles from './TextLoadingDialog.module.css'

/** The text of a loading dialog; whoever does the work sets its `value` as it goes on. */
export class LoadingDialogTextNotifier extends ValueStore<string> {}

export function TextLoadingDialog({ notifier }: { notifier?: LoadingDialogTextNotifier }) {
  const sprintf = useSprintf()
  return (
    <Modal label={sprintf('Loading...')} className={styles.box}>
      <Spinner size={32} />
      {notifier && <NotifierText notifier={notifier} />}
    </Modal>
  )
}

function NotifierText({ notifier }: { notifier: LoadingDialogTextNotifier }) {
  const text = useStore(notifier, (state) => state.value)
  return (
    <p className={styles.text} role="status">
      {text}
    </p>
  )
}
