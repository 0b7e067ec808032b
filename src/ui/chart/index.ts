export { ActivityHeatMap } from './ActivityHeatMap'
export { MonthNavigator } from './MonthNavigator'
