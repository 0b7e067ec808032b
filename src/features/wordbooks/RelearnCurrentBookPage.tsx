/*
 * Lets the learner tick statuses of the current book and puts the words with those statuses back
 * to unseen. The figures come from the learning day's store, while the ticks are local; only
 * statuses that have words are offered. Confirming asks in a dialog first, then runs the reset
 * behind a loading display and reports the outcome. An operation id held in a ref ties repeated
 * attempts together until one succeeds or the choice changes.
 */
import { useRef, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import type { LearningStatus } from '#/model/learning/LearningStatus'
import { Button } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { Icon } from '#/ui/icon'
import { Loading, StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel, GroupView } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import { BookSummary } from '#/views/wordbooks/BookSummary'
import styles from './RelearnCurrentBookPage.module.css'

type Learned = Exclude<LearningStatus, 'unseen'>

/**
 * The satisfies clause makes the compiler demand a label for each status that can be reset.
 */
const labels = {
  reviewing: 'Reviewing %s words',
  done: 'Done %s words',
  familiar: 'Familiar %s words',
} as const satisfies Record<Learned, string>

/** Where words of the learning book are put back to "unseen", to be learned anew. */
export function RelearnCurrentBookPage() {
  const sprintf = useSprintf()
  const learning = useService(LearningDay)
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  const status = useStore(learning, (state) => state.status)
  const book = useStore(learning, (state) => state.currentGlossaryBook)
  const stats = useStore(learning, (state) => state.bookLearningStats)
  // Familiar words are not ticked at first, so resetting them takes a deliberate choice.
  const [chosen, setChosen] = useState<ReadonlySet<Learned>>(new Set(['reviewing', 'done']))
  /** The same for another try, so that the backend does nothing twice. */
  const operationId = useRef<string>(undefined)

  const counts = { reviewing: stats.reviewingCount, done: stats.doneCount, familiar: stats.familiarCount }
  // With 4 reviewing, 0 done and 2 familiar words, this leaves "reviewing" and "familiar", in the
  // order of the keys above.
  const statuses = (Object.keys(counts) as Learned[]).filter((status) => counts[status] > 0)
  // The initial choice may name a status without words, so it is narrowed to what is on display.
  // The button and the reset both use this list.
  const ticked = statuses.filter((status) => chosen.has(status))
  const toggle = (status: Learned) => {
    // Keeps a status if exactly one of two things holds: it was chosen, or it is the one being
    // toggled. With "reviewing" and "done" chosen, toggling "done" keeps "reviewing" (true, false)
    // and drops "done" (true, true). Toggling it again adds it back (false, true).
    setChosen(new Set(statuses.filter((other) => chosen.has(other) !== (other === status))))
    // Another choice is another operation, so the id of an earlier failed attempt must not be sent
    // with it.
    operationId.current = undefined
  }
  const relearn = async () => {
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf('Relearn selected words?'),
      message: sprintf('Selected words will be reset to unseen. Words shared with other books will also be reset.'),
      messageTextAlign: 'start',
      positiveText: sprintf('Confirm Relearn'),
      negativeText: sprintf('Cancel'),
    })
    // The page may have been left while the dialog was open, in which case nothing is reset.
    if (!isConfirmed || !isMounted.current) return
    // An id left from a failed attempt is used again; a new one is made only when there is none.
    operationId.current ??= crypto.randomUUID()
    const count = await loading.during(
      learning.resetCurrentGlossaryBookProgress(new Set(ticked), operationId.current),
      sprintf('Relearning selected words...'),
    )
    if (!isMounted.current) return
    // Undefined stands for failure, so a count of 0 is still a success. Success clears the id,
    // which gives the next reset its own, and unticks everything. After a failure both stay for
    // another try.
    if (count !== undefined) {
      operationId.current = undefined
      setChosen(new Set())
    }
    showToast(sprintf(count === undefined ? 'Failed to relearn selected words' : 'Selected words are ready to relearn'))
  }

  return (
    <BasePage
      title={sprintf('Relearn Book')}
      leading={<BackIconPanel />}
      bottomBar={
        statuses.length > 0 && (
          <Button className={styles.confirm} disabled={ticked.length === 0} onClick={() => void relearn()}>
            {sprintf('Confirm')}
          </Button>
        )
      }
    >
      <StatusView status={status} onRetry={() => void learning.refreshData()}>
        <GroupView title={sprintf('Current Book')}>
          <GroupPanel padding="14px">
            {book && <BookSummary book={book} count={sprintf('%s words', stats.totalWords)} />}
          </GroupPanel>
        </GroupView>
        <GroupView title={sprintf('Select Words to Relearn')}>
          <GroupPanel padding="4px 16px">
            {statuses.map((status) => (
              <label key={status} className={styles.choice}>
                {sprintf(labels[status], counts[status])}
                <input type="checkbox" checked={chosen.has(status)} onChange={() => toggle(status)} />
              </label>
            ))}
            {statuses.length === 0 && (
              <p className={styles.none}>
                <Icon name="succeeded" size={36} />
                {sprintf('No Words to Relearn')}
              </p>
            )}
          </GroupPanel>
        </GroupView>
      </StatusView>
    </BasePage>
  )
}
