import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const HomeMinePage = lazyPage(() => import('./HomeMinePage'), 'HomeMinePage')
const StudyStatisticsPage = lazyPage(() => import('./StudyStatisticsPage'), 'StudyStatisticsPage')
const TodayDataPage = lazyPage(() => import('./TodayDataPage'), 'TodayDataPage')

export const studyRoutes: Routes = {
  '/home/mine': () => createElement(HomeMinePage),
  '/study/statistics': () => createElement(StudyStatisticsPage),
  '/study/today': () => createElement(TodayDataPage),
}
