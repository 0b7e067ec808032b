import { plainDayAt } from '#/base/dates/plainDays'
import { generateUuidFromString } from '#/base/digests'
import type { StudyReport } from '#/model/studytime/StudyReport'

const dayMs = 24 * 60 * 60 * 1000

/** What a learner does in turn, with the minutes of one session. */
const habits = [
  { resourceType: 'word', activityType: 'word_memorize', minutes: 12 },
  { resourceType: 'article', activityType: 'article_read', minutes: 21 },
  { resourceType: 'sentence', activityType: 'sentence_player', minutes: 7 },
  { resourceType: 'chat', activityType: 'chat', minutes: 4 },
]

/** A year of study that ends on the given day: more on some days, nothing on every seventh. Always the same. */
export function yearOfStudy(lastDay: string): StudyReport[] {
  const days = Array.from({ length: 365 }, (_, back) => ({
    back,
    date: plainDayAt(Date.parse(lastDay) - back * dayMs),
  }))
  return days.flatMap(({ back, date }) =>
    habits.slice(0, back % 7 === 6 ? 0 : 1 + ((back * 5) % habits.length)).map(({ minutes, ...habit }) => ({
      ...habit,
      sessionId: generateUuidFromString(`${date} ${habit.activityType}`),
      resourceId: generateUuidFromString(habit.activityType),
      durationMs: (minutes + (back % 5)) * 60_000,
      date,
    })),
  )
}
