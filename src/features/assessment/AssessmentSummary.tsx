import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordAssessment } from '#/model/assessment/WordAssessment'
import { Button } from '#/ui/controls'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Figures } from '#/ui/panel'
import { SpellCheckIcon } from '#/views/assessment/SpellCheckIcon'
import { addressOfAssessment, useAssessmentAction } from '#/views/assessment/useAssessmentOffer'
import styles from './AssessmentSummary.module.css'

/** How the test went, and what follows. */
export function AssessmentSummary({ assessment }: { assessment: WordAssessment }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const isOnTop = useIsOnTop()
  const { isBusy, run } = useAssessmentAction()
  const { status, items, next } = useStore(assessment, (state) => state)
  const passed = items.filter(({ result }) => result === 'passed')
  const failed = items.filter(({ result }) => result === 'failed')
  const remaining = next?.eligibleWords.length ?? 0

  const startNext = async () => {
    const test = await assessment.startNext()
    if (test && isOnTop())
      void navigator.navigateTo(addressOfAssessment(test.session.id, assessment.place), { replace: true })
    return test !== undefined
  }
  const figures = {
    [sprintf('Independent passes')]: passed.length,
    [sprintf('Needs review')]: failed.length,
    [sprintf('Assisted answers')]: failed.filter(({ hintUsed }) => hintUsed).length,
  }
  return (
    <div className={styles.page}>
      <div className={styles.result}>
        <span className={styles.sign}>
          <SpellCheckIcon size={40} />
        </span>
        <h2>{sprintf('Assessment complete')}</h2>
        <p className={styles.message}>{sprintf('Assessment passed summary', passed.length, items.length)}</p>
        <Figures figures={figures} className={styles.figures} />
        {failed.length === 0 ? (
          <p className={styles.praise}>{sprintf('All passed')}</p>
        ) : (
          <section className={styles.failed}>
            <h3>{`${sprintf('Needs review')} (${failed.length})`}</h3>
            <ul>
              {failed.map(({ id, word, hintUsed }) => (
                <li key={id}>
                  <bdi lang="en">{word}</bdi>
                  <span className={styles.tag}>{sprintf(hintUsed ? 'Hint used' : 'Incorrect answer')}</span>
                </li>
              ))}
            </ul>
          </section>
        )}
        {remaining > 0 && <p className={styles.message}>{sprintf('Assessment remaining words', remaining)}</p>}
      </div>
      <div className={styles.buttons}>
        {status === 'unfinished' && (
          <div className={styles.failure} role="alert">
            {sprintf('Assessment unavailable')}
            <Button variant="outlined" onClick={() => void assessment.finish()}>
              {sprintf('Retry')}
            </Button>
          </div>
        )}
        {next && remaining > 0 && (
          <Button begins disabled={isBusy || status !== 'finished'} onClick={() => void run(startNext)}>
            {sprintf('Continue next assessment batch', next.batch.length)}
          </Button>
        )}
        <Button
          variant={remaining > 0 ? 'outlined' : 'elevated'}
          disabled={status !== 'finished'}
          isBusy={status === 'finishing'}
          onClick={() => navigator.pop()}
        >
          {sprintf('Done')}
        </Button>
      </div>
    </div>
  )
}
