import { useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordAssessment } from '#/model/assessment/WordAssessment'
import { IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { EmptyView, StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { useSilenceAtEnd } from '#/views/voice/useSilenceAtEnd'
import { AssessmentSummary } from './AssessmentSummary'
import { AssessmentTyping } from './AssessmentTyping'

interface WordAssessmentPageProps {
  sessionId: string
  /** The learning session whose words are tested, if any. */
  logId: string | undefined
}

/** A test of words that the learner should know: they are spoken and typed, then the page says how it went. */
export function WordAssessmentPage({ sessionId, logId }: WordAssessmentPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const services = useServices()
  const [assessment] = useState(() => WordAssessment.open(services, sessionId, logId))
  const status = useStore(assessment, (state) => state.status)
  const count = useStore(assessment, (state) => state.items.length)
  useEffect(() => void assessment.load(), [assessment])
  useSilenceAtEnd()

  const showRules = () => void navigator.navigateTo(`/glossary/assessment-rules?batch_size=${count}`)
  return (
    <BasePage
      title={sprintf('Word Assessment')}
      leading={<BackIconPanel />}
      isResizedForKeyboard
      actions={
        count > 0 && (
          <IconButton label={sprintf('Assessment rules')} onClick={showRules}>
            <Icon name="info" />
          </IconButton>
        )
      }
    >
      {status === 'typing' ? (
        <AssessmentTyping assessment={assessment} />
      ) : status === 'foreign' ? (
        <EmptyView text={sprintf('Assessment identity mismatch')} />
      ) : (
        <StatusView
          status={status === 'loading' || status === 'failed' ? status : 'ready'}
          failure={sprintf('Assessment unavailable')}
          onRetry={() => void assessment.load()}
        >
          <AssessmentSummary assessment={assessment} />
        </StatusView>
      )}
    </BasePage>
  )
}
