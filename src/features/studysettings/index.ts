import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const StudySettingsPage = lazyPage(() => import('./StudySettingsPage'), 'StudySettingsPage')
const WordLearningDataPage = lazyPage(() => import('./WordLearningDataPage'), 'WordLearningDataPage')

export const studySettingsRoutes: Routes = {
  '/study/settings': () => createElement(StudySettingsPage),
  '/study/learning-data': () => createElement(WordLearningDataPage),
}
