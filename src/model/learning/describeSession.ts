import { getCalendarWeek, startOfDay } from '#/base/dates/calendar'
import type { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import { startOf } from './currentSession'
import { getContentData } from './UserWordLearningRepository'

/** A finished session, as the learner sees it. */
export type SessionResult = ReturnType<typeof describeSession>

/**
 * What a finished session has come to.
 *
 * @param checkedDays the days of this week that count already, from 0 for Sunday to 6. That of the session is added.
 */
export function describeSession(log: UserWordLearningCompletionLog, checkedDays: readonly number[], now: number) {
  const day = startOfDay(startOf(log) || now)
  const [sunday] = getCalendarWeek(day)
  const isOfThisWeek = sunday === getCalendarWeek(now)[0]
  return {
    /** The midnight with which the day of the session began: past the next one, it still counts for that day. */
    day,
    /** Whose words can be tested now. */
    place: { sourceCompletionLogId: log.id, userGlossaryBookId: log.userGlossaryBookId },
    words: getContentData(log).toSorted((one, other) => other.errors - one.errors),
    minutes: Math.ceil(log.learningDuration / 60_000),
    /** Of the week of that day. */
    checkedDays: new Set([...(isOfThisWeek ? checkedDays : []), new Date(day).getDay()]),
  }
}
