import { useRef } from 'react'
import { useSprintf } from '#/i18n/react'
import type { AssessmentOffer } from '#/model/assessment/AssessmentOffers'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { useRouteEvents } from '#/ui/navigator'
import styles from './BookWordAssessmentEntry.module.css'
import { describeOffer } from './describeOffer'
import { SpellCheckIcon } from './SpellCheckIcon'
import { useAssessmentAction, useAssessmentOffer, useOpenAssessment } from './useAssessmentOffer'

interface BookWordAssessmentEntryProps {
  /** One of the learner's books. */
  bookId: string
  /** A whole row, or a sign with a word below it for a bar of buttons. */
  layout?: 'fullWidth' | 'toolbar'
  /** Where words change while the entry is in sight: another number of mastered ones has the test looked up again. */
  masteredCount?: number
  /** The learner comes back from the test. */
  onCompleted?: () => void
}

/** Leads to the test of a book's mastered words; not there when the learner wants none, or when there is nothing to test. */
export function BookWordAssessmentEntry({
  bookId,
  layout = 'fullWidth',
  masteredCount,
  onCompleted,
}: BookWordAssessmentEntryProps) {
  const sprintf = useSprintf()
  const place = { userGlossaryBookId: bookId }
  const offer = useAssessmentOffer(place, masteredCount)
  const { isBusy, run } = useAssessmentAction()
  const openAssessment = useOpenAssessment()
  const isInTest = useRef(false)
  useRouteEvents({
    didPopNext: () => {
      if (isInTest.current) onCompleted?.()
      isInTest.current = false
    },
  })
  const open = async (offer: AssessmentOffer) => {
    isInTest.current = await openAssessment(place, offer)
    return isInTest.current
  }
  const label = offer && describeOffer(sprintf, offer)
  const isToolbar = layout === 'toolbar'
  // Nearly always there is something to test then: what lies below needn't move when that is known.
  if (offer === undefined && !isToolbar && masteredCount) return <div className={styles.row} />
  if (!label) return null

  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${isToolbar ? styles.tool : styles.row}`}
      aria-label={isToolbar ? label : undefined}
      aria-busy={isBusy}
      onClick={() => void run(() => open(offer))}
    >
      <span className={styles.sign}>
        {isBusy ? <Spinner size={20} /> : <SpellCheckIcon size={isToolbar ? 22 : 24} />}
      </span>
      {isToolbar ? (
        sprintf('Assessment')
      ) : (
        <>
          <span className={styles.texts}>
            <span className={styles.title}>{sprintf('Word Assessment')}</span>
            <span className={styles.label}>{label}</span>
          </span>
          <Arrow className={styles.arrow} />
        </>
      )}
    </button>
  )
}
