import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const StudyStatisticsPage = lazyPage(() => import('./StudyStatisticsPage'), 'StudyStatisticsPage')
const TodayDataPage = lazyPage(() => import('./TodayDataPage'), 'TodayDataPage')

export const studyRoutes: Routes = {
  '/study/statistics': () => createElement(StudyStatisticsPage),
  '/study/today': () => createElement(TodayDataPage),
}
