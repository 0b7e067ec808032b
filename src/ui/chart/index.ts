export { ActivityHeatMap } from './ActivityHeatMap'
export { CheckinMonthCalendar } from './CheckinMonthCalendar'
export { MonthNavigator } from './MonthNavigator'
