/*
 * Decides on each tap what starting means, from the current state of the learning day. If a task
 * is left, it opens the learning page. If none is left but another batch can be added, it asks
 * whether to learn more, and otherwise it explains that there are no words. The button is disabled
 * until the learning day is ready, so these checks run on loaded figures.
 */
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import { Button } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { Navigator } from '#/ui/navigator'
import { useLearnMore } from '#/views/learning/useLearnMore'
import styles from './GlossaryStatsCard.module.css'

/** Begins with the words of the day or, once they are done, offers more. @param isBegun as the figures beside it say. */
export function StartButton({ isBegun }: { isBegun: boolean }) {
  const sprintf = useSprintf()
  const learning = useService(LearningDay)
  const isReady = useStore(learning, ({ status }) => status === 'ready')
  const navigator = useService(Navigator)
  const dialogs = useService(Dialogs)
  const learnMore = useLearnMore()

  /** A newcomer's book is empty: there are others. */
  const showNoWords = async () => {
    const message = sprintf('No words available to learn now.')
    // Read from the state at the moment of the tap, so the component need not subscribe to the
    // totals.
    const isEmpty = learning.state.bookLearningStats.totalWords === 0
    const wantsBook = await dialogs.showNoticeDialog(
      isEmpty
        ? { message, positiveText: sprintf('Choose a word book'), negativeText: sprintf('Not now') }
        : { message, positiveText: sprintf('I know') },
    )
    // The dialog for a book that has words offers a single button, so its answer must not lead to
    // the book list.
    if (isEmpty && wantsBook) void navigator.navigateTo('/glossary/book-list')
  }
  const start = async () => {
    if (learning.state.tasks.next()) return void navigator.navigateTo('/word-learning')
    // This comes before the offer of more words, which could not be kept without another batch.
    if (!learning.canAddExtraBatch) return showNoWords()
    const wantsMore = await dialogs.showNoticeDialog({
      message: sprintf('Daily goal completed! Want to learn more?'),
      positiveText: sprintf('Learn More'),
      negativeText: sprintf('Cancel'),
    })
    if (wantsMore) await learnMore()
  }
  return (
    <Button begins className={styles.start} disabled={!isReady} onClick={() => void start()}>
      {sprintf(isBegun ? 'Continue' : 'Start')}
    </Button>
  )
}
