import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const PaperAssessmentGradingPage = lazyPage(() => import('./PaperAssessmentGradingPage'), 'PaperAssessmentGradingPage')
const WordAssessmentIntroPage = lazyPage(() => import('./WordAssessmentIntroPage'), 'WordAssessmentIntroPage')
const WordAssessmentPage = lazyPage(() => import('./WordAssessmentPage'), 'WordAssessmentPage')

export const assessmentRoutes: Routes = {
  '/glossary/assessment': (parameters) =>
    createElement(WordAssessmentPage, {
      sessionId: parameters.get('session_id') ?? '',
      logId: parameters.get('log_id'),
    }),
  /** Printed on paper tests. */
  '/glossary/assessment-grade': (parameters) =>
    createElement(PaperAssessmentGradingPage, { sessionId: parameters.get('session_id') ?? '' }),
  /** Closes with true when the learner goes on to the test. */
  '/glossary/assessment-rules': (parameters) =>
    createElement(WordAssessmentIntroPage, {
      batchSize: Number(parameters.get('batch_size') ?? 0),
      isGuide: parameters.get('is_guide') === 'true',
    }),
}
