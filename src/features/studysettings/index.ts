import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const StudySettingsGuidePage = lazyPage(() => import('./StudySettingsGuidePage'), 'StudySettingsGuidePage')
const StudySettingsPage = lazyPage(() => import('./StudySettingsPage'), 'StudySettingsPage')
const WordLearningDataPage = lazyPage(() => import('./WordLearningDataPage'), 'WordLearningDataPage')

export const studySettingsRoutes: Routes = {
  '/study/settings': () => createElement(StudySettingsPage),
  /** Closes with true when the learner has chosen: `if (await navigator.navigateTo('/study/settings/guide')) …`. */
  '/study/settings/guide': () => createElement(StudySettingsGuidePage),
  '/study/learning-data': () => createElement(WordLearningDataPage),
}
