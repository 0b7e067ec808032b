import { studyUtcDateKey } from '#/base/dates/studyDays'
import { ActivityHeatMap } from './ActivityHeatMap'

const dayMs = 24 * 60 * 60 * 1000
const days = Array.from({ length: 200 }, (_, back) => [studyUtcDateKey(Date.now() - back * dayMs), (back * 7) % 13])

export const specimens = {
  ActivityHeatMap: () => (
    <ActivityHeatMap values={Object.fromEntries(days)} describe={(date, value) => `${date}: ${value} words`} />
  ),
}
