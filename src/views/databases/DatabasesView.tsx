import { type ReactNode, useEffect } from 'react'
import { useBusy, useService, useStore } from '#/base/react'
import { Databases, type FailureKind } from '#/data/databases/Databases'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { useDeletionQuestion } from '#/ui/dialog'
import { EmptyView, FailedView, OwnWork } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import styles from './DatabasesView.module.css'

interface DatabasesViewProps {
  /** Of the page, where the children are a whole one. */
  title?: string
  children: ReactNode
}

/**
 * Content that is read from the databases. While they are being opened it shows its own way of loading; when they are in
 * use elsewhere or can't be opened, this says so in its place and offers what the learner can do.
 */
export function DatabasesView({ title, children }: DatabasesViewProps) {
  const databases = useService(Databases)
  const status = useStore(databases, (state) => state.status)
  // On a first start, the words themselves are on their way.
  const isOwnWork = useStore(databases, ({ status, progress }) => status === 'opening' && progress === undefined)

  useEffect(() => void databases.open(), [databases])

  if (status !== 'inUse' && status !== 'failed') return <OwnWork value={isOwnWork}>{children}</OwnWork>
  const notice = (
    <div className={styles.notice} role="status">
      {status === 'inUse' ? <InUseView /> : <OpeningFailedView />}
    </div>
  )
  if (title === undefined) return notice
  return (
    <BasePage title={title} leading={<BackIconPanel />}>
      {notice}
    </BasePage>
  )
}

function InUseView() {
  const sprintf = useSprintf()
  const databases = useService(Databases)
  const { showToast } = useService(Toasts)
  const [isTakingOver, whileTakingOver] = useBusy()

  const takeOver = async () => {
    await whileTakingOver(databases.takeOver())
    if (databases.state.status === 'inUse') showToast(sprintf('The other tab does not answer. Close it and try again.'))
  }
  return (
    <EmptyView
      text={sprintf('Tavrino is open in another tab')}
      hint={sprintf('Your words can be used in one tab at a time.')}
    >
      <Button disabled={isTakingOver} onClick={takeOver}>
        {sprintf('Use it here')}
      </Button>
    </EmptyView>
  )
}

const advice = {
  network: 'Check your connection and try again.',
  space: 'This device has too little free storage. Free some up, then try again.',
  permission: 'The browser does not let the app store anything. Allow it, or leave the private window.',
  unknown:
    'Try again. If that does not help, clear the databases: that deletes the words that are stored on this device only.',
} as const satisfies Record<FailureKind, TextKey>

function OpeningFailedView() {
  const sprintf = useSprintf()
  const databases = useService(Databases)
  const confirmDeletion = useDeletionQuestion()
  const failure = useStore(databases, (state) => state.failure) ?? 'unknown'

  const reset = async () => {
    const question = sprintf(
      'Are you sure you want to clear all databases? This will remove all local dictionary data, user data, and language data.',
    )
    if (await confirmDeletion(question, sprintf('CLEAR'))) await databases.reset()
  }
  return (
    <FailedView
      text={sprintf('Your words could not be opened')}
      hint={sprintf(advice[failure])}
      onRetry={() => databases.retry()}
    >
      {failure === 'unknown' && (
        <Button variant="text" style={{ color: 'var(--error-text)' }} onClick={reset}>
          {sprintf('Clear All Databases')}
        </Button>
      )}
    </FailedView>
  )
}
