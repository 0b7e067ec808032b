import { startOfDay } from '#/base/dates/calendar'
import type { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import type { AnswerNote } from './WordAnswers'

/** So long a learner may pause past midnight and is still busy with the evening's words. The backend divides sessions alike. */
export const longestPauseMs = 10 * 60 * 1000

/** What is known of a learner's last two days. */
export interface LatestDays {
  readonly now: number
  /** The first ones first. */
  readonly answers: readonly AnswerNote[]
  /** With two phones an earlier one may have stayed open. */
  readonly sessions: readonly UserWordLearningCompletionLog[]
  /** When days were finished of which the backend doesn't know yet. */
  readonly finishedAt: readonly number[]
}

/** What the learner is busy with. */
export interface CurrentSession {
  /** A moment of the day for which it counts: the one on which it began. */
  readonly day: number
  /** The answers given since then belong to it. */
  readonly start: number
  /** "extra": the day's words are done, and the learner has asked for more. "done": they may ask for more. */
  readonly kind: 'first' | 'extra' | 'done'
}

export const startOf = ({ startTime, createdAt }: UserWordLearningCompletionLog) => Date.parse(startTime ?? createdAt)

/** Since when answers belong to today, and whether the evening still goes on: who learns past midnight finishes the day before. */
function divideAtMidnight({ now, answers, sessions, finishedAt }: LatestDays) {
  const midnight = startOfDay(now)
  const ends = [
    ...sessions.flatMap(({ status, endTime }) => (status === 'DONE' && Date.parse(endTime ?? '')) || []),
    ...finishedAt,
  ]
  const goesOn = (from: number, to: number) =>
    to - from <= longestPauseMs && !ends.some((end) => from <= end && end < to)

  const times = answers.map(({ learningAt }) => Date.parse(learningAt))
  const firstOfToday = times.findIndex((at, index) => at >= midnight && !goesOn(times[index - 1] ?? 0, at))
  const ofEvening = firstOfToday < 0 ? times : times.slice(0, firstOfToday)
  const latest = ofEvening.at(-1) ?? 0
  return { midnight, start: Math.max(midnight, latest + 1), isEvening: firstOfToday < 0 && goesOn(latest, now + 1) }
}

/** The answers that count for today. */
export function getAnswersOfToday(days: LatestDays): readonly AnswerNote[] {
  const { start } = divideAtMidnight(days)
  return days.answers.filter(({ learningAt }) => Date.parse(learningAt) >= start)
}

/** What the learner is busy with, in one book. */
export function findCurrentSession(days: LatestDays): CurrentSession {
  const { now, sessions } = days
  const { midnight, start, isEvening } = divideAtMidnight(days)
  const firstMidnight = isEvening ? startOfDay(now, -1) : midnight
  const ofDay = sessions.filter((session) => startOf(session) >= firstMidnight)
  const session = ofDay.at(-1)
  const hasDone = ofDay.some(({ status }) => status === 'DONE')
  return {
    day: isEvening ? midnight - 1 : now,
    start: session ? startOf(session) : isEvening ? firstMidnight : start,
    kind: session && session.status !== 'IN_PROGRESS' ? 'done' : hasDone ? 'extra' : 'first',
  }
}
