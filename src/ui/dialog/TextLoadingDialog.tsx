import { useStore } from '#/base/react'
import { ValueStore } from '#/base/Store'
import { LoadingDialog } from '#/ui/loading'

/** The text of a loading dialog; whoever does the work sets its `value` as it goes on. */
export class LoadingDialogTextNotifier extends ValueStore<string> {}

export function TextLoadingDialog({ notifier }: { notifier?: LoadingDialogTextNotifier }) {
  return <LoadingDialog look="report">{notifier && <NotifierText notifier={notifier} />}</LoadingDialog>
}

function NotifierText({ notifier }: { notifier: LoadingDialogTextNotifier }) {
  const text = useStore(notifier, (state) => state.value)
  return <span role="status">{text}</span>
}
