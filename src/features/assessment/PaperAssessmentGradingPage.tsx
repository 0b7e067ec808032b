import { useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { PaperGrading } from '#/model/assessment/PaperGrading'
import { Button } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { Icon } from '#/ui/icon'
import { StatusView } from '#/ui/loading'
import { Navigator, useRoute } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import styles from './PaperAssessmentGradingPage.module.css'

/** Where the learner ticks the words that were written wrong on paper. */
export function PaperAssessmentGradingPage({ sessionId }: { sessionId: string }) {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const dialogs = useService(Dialogs)
  const { showToast } = useService(Toasts)
  const [grading] = useState(() => PaperGrading.open(services, sessionId))
  const { status, items, wrong } = useStore(grading, (state) => state)
  useEffect(() => void grading.load(), [grading])

  const submit = async () => {
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf('Confirm paper results'),
      message: sprintf('Paper result confirmation', items.length - wrong.size, wrong.size),
      positiveText: sprintf('Confirm'),
      negativeText: sprintf('Cancel'),
    })
    if (!isConfirmed) return
    if (await grading.submit())
      navigator.close(id) // the learner may have left it
    else showToast(sprintf('Assessment unavailable'))
  }

  const isOpen = status === 'grading' || status === 'submitting'
  return (
    <BasePage
      title={sprintf('Paper grading')}
      leading={<BackIconPanel />}
      bottomBar={
        isOpen && (
          <div className={styles.bar}>
            <Button isBusy={status === 'submitting'} onClick={() => void submit()}>
              {sprintf('Submit results')}
            </Button>
          </div>
        )
      }
    >
      <StatusView
        status={status === 'loading' || status === 'failed' ? status : 'ready'}
        failure={sprintf('Assessment unavailable')}
        onRetry={() => void grading.load()}
      >
        <p className={styles.hint}>{sprintf(isOpen ? 'Select incorrect words' : 'Paper results submitted')}</p>
        <ul className={styles.words}>
          {items.map((item) => (
            <li key={item.id}>
              <label className={styles.word}>
                <input
                  type="checkbox"
                  checked={wrong.has(item.id)}
                  disabled={status !== 'grading'}
                  onChange={() => grading.toggle(item)}
                />
                <Icon name={wrong.has(item.id) ? 'checkboxChecked' : 'checkboxUnchecked'} size={22} />
                <bdi lang="en">{item.word}</bdi>
              </label>
            </li>
          ))}
        </ul>
      </StatusView>
    </BasePage>
  )
}
