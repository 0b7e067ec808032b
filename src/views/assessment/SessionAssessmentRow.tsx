/*
 * Shows a button for the test that a session's words offer now, and beside it a menu for doing the
 * test on paper. The offer comes from a shared store; its session decides whether the button opens
 * the test in the app or leads to entering paper results. Printing, grading and opening all pass
 * through one `run`, which ignores a second action while one is busy and shows a toast when an
 * action answers false.
 */
import { useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AssessmentOffers, type AssessmentPlace } from '#/model/assessment/AssessmentOffers'
import { PaperAssessment } from '#/model/assessment/PaperAssessment'
import { Button } from '#/ui/controls'
import { Icon, LineIcon } from '#/ui/icon'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { MenuPanel } from '#/ui/panel'
import { print } from '#/ui/print'
import { describeOffer } from './describeOffer'
import { PaperSheetView } from './PaperSheetView'
import styles from './SessionAssessmentRow.module.css'
import { SpellCheckIcon } from './SpellCheckIcon'
import { useAssessmentAction, useAssessmentOffer, useOpenAssessment } from './useAssessmentOffer'

const printer = 'M7 8V3h10v5M7 17H3V8h18v9h-4M7 14h10v7H7z'

/** For the top of a session's words: has those tested that are mastered now, in the app or on paper. */
export function SessionAssessmentRow({ place }: { place: AssessmentPlace }) {
  const sprintf = useSprintf()
  const { get } = useServices()
  const offer = useAssessmentOffer(place)
  const { isBusy, run } = useAssessmentAction()
  const openAssessment = useOpenAssessment()
  const isOnTop = useIsOnTop()
  const label = offer && describeOffer(sprintf, offer)
  if (!label) return null

  // The order counts: the session has to be started before its sheet can be written and printed.
  // The offer is loaded again last, since this row draws its button and menu from it.
  const printPaper = async () => {
    const test = await get(AssessmentOffers).start(place, 'paper')
    if (!test) return false
    const sheet = await get(PaperAssessment).write(test)
    await print(<PaperSheetView sheet={sheet} />, `word-assessment-${test.session.assessmentDate}`)
    await get(AssessmentOffers).load(place)
    return true
  }
  const gradePaper = async () => {
    const test = await get(AssessmentOffers).start(place, 'paper')
    const query = new URLSearchParams({ session_id: test?.session.id ?? '' })
    // The learner may have left while the session was being started, so the page opens only if
    // this one is still on top. Having left is no failure: the answer is true all the same. The
    // empty id above never gets into an address, as it stands for a missing test.
    if (test && isOnTop()) void get(Navigator).navigateTo(`/glossary/assessment-grade?${query}`)
    return test !== undefined
  }

  const isOnPaper = offer.session?.mode === 'paper'
  const signs = { print: <LineIcon path={printer} size={18} strokeWidth={2} />, grade: 'edit' } as const
  // For a paper session the button itself enters the results, so the menu keeps just the printing.
  // Without a session it has both items; during a session in the app the menu isn't shown at all.
  const menu = [
    { key: 'print', title: sprintf('Print paper assessment'), icon: signs.print },
    ...(isOnPaper ? [] : [{ key: 'grade', title: sprintf('Enter paper results'), icon: signs.grade }]),
  ]
  return (
    <li className={styles.row}>
      <Button
        begins
        variant="outlined"
        className={styles.button}
        isBusy={isBusy}
        onClick={() => void run(isOnPaper ? gradePaper : () => openAssessment(place, offer))}
      >
        {isOnPaper ? <Icon name="edit" size={20} /> : <SpellCheckIcon size={20} />}
        {label}
      </Button>
      {offer.session?.mode !== 'app' && (
        <MenuPanel
          items={menu}
          label={sprintf('Print paper assessment')}
          onSelected={({ key }) => void run(key === 'print' ? printPaper : gradePaper)}
        />
      )}
    </li>
  )
}
