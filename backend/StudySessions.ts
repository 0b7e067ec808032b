import type { DailyStudy } from '#/model/studytime/DailyStudy'
import type { StudyReport } from '#/model/studytime/StudyReport'
import type { StudyStats } from '#/model/studytime/StudyStats'
import { digest } from './digest'
import { Journal } from './Journal'

/** What a learner was busy with on a day, and for how long. */
export type Studied = Pick<StudyReport, 'resourceType' | 'resourceId' | 'durationMs'>

interface Learner {
  readonly sessionIds: Set<string>
  readonly days: Map<string, Studied[]>
  /** In minutes, from that day on. */
  readonly goals: Map<string, number>
  /** What each device has told last, by the digest of its id. */
  readonly told: Map<string, number>
}

/** One line of the journal. */
type Line = { readonly account: string } & (
  | { readonly session: StudyReport }
  | { readonly day: string; readonly goal: number; readonly device?: string }
)

const usualGoal = 5
const dayMs = 24 * 60 * 60 * 1000
const dayBefore = (day: string) => new Date(Date.parse(day) - dayMs).toISOString().slice(0, 10)

const totalOf = (studied: readonly Studied[]) => studied.reduce((sum, { durationMs }) => sum + durationMs, 0)

function byType(studied: readonly Studied[]) {
  const types = new Set(studied.map(({ resourceType }) => resourceType))
  return Object.fromEntries(
    [...types].map((type) => [type, totalOf(studied.filter(({ resourceType }) => resourceType === type))]),
  )
}

/** How long learners studied, and how much they had set themselves. Days are those of the learner's own clock, such as "2027-01-31". */
export class StudySessions {
  readonly #learners = new Map<string, Learner>()
  readonly #journal: Journal<Line>

  constructor(file: string) {
    this.#journal = new Journal(file)
    for (const line of this.#journal.read()) this.#take(line)
  }

  /** Each session counts once: the app sends it again when it missed the answer. */
  add(account: string, session: StudyReport) {
    if (!this.#learner(account).sessionIds.has(session.sessionId)) this.#save({ account, session })
  }

  /**
   * A device tells its goal with every question. What it hasn't told before is the learner's new choice, which holds from that
   * day on. All else may be older than what the learner has chosen on another device.
   */
  setGoal(account: string, day: string, goal: number, deviceId: string) {
    const device = digest(deviceId)
    const { goals, told } = this.#learner(account)
    if (goals.size === 0 || goal !== (told.get(device) ?? usualGoal)) this.#save({ account, day, goal, device })
  }

  /** The days with study, the first one first. */
  daily(account: string, from = '', to = '9'): DailyStudy[] {
    const days = [...this.#learner(account).days].filter(([date]) => from <= date && date <= to)
    return days
      .sort(([one], [other]) => (one < other ? -1 : 1))
      .map(([date, studied]) => {
        const studyDurationMs = totalOf(studied)
        const goalMinutes = this.#goalOn(account, date)
        const isCheckinSuccess = studyDurationMs >= goalMinutes * 60_000
        return { date, studyDurationMs, goalMinutes, isCheckinSuccess, durationsByResourceType: byType(studied) }
      })
  }

  stats(account: string, today: string): StudyStats {
    const studied = [...this.#learner(account).days.values()].flat()
    const days = this.daily(account)
    const reached = new Set(days.filter(({ isCheckinSuccess }) => isCheckinSuccess).map(({ date }) => date))
    let currentCheckinStreak = 0
    // Today can still be reached.
    for (let day = reached.has(today) ? today : dayBefore(today); reached.has(day); day = dayBefore(day))
      currentCheckinStreak++
    return {
      totalStudyDurationMs: totalOf(studied),
      totalActiveDays: days.length,
      totalCheckinDays: reached.size,
      currentCheckinStreak,
      durationsByResourceType: byType(studied),
    }
  }

  studiedOn(account: string, date: string): readonly Studied[] {
    return this.#learner(account).days.get(date) ?? []
  }

  /** All that an account had. */
  forget(account: string): Promise<void> {
    this.#learners.delete(account)
    return this.#journal.forget(account)
  }

  #goalOn(account: string, day: string): number {
    const goals = [...this.#learner(account).goals].sort(([one], [other]) => (one < other ? -1 : 1))
    return (goals.findLast(([from]) => from <= day) ?? goals[0])?.[1] ?? usualGoal
  }

  #learner(account: string): Learner {
    const learner = this.#learners.get(account) ?? {
      sessionIds: new Set(),
      days: new Map(),
      goals: new Map(),
      told: new Map(),
    }
    this.#learners.set(account, learner)
    return learner
  }

  #save(line: Line) {
    this.#journal.add(line)
    this.#take(line)
  }

  #take(line: Line) {
    const { sessionIds, days, goals, told } = this.#learner(line.account)
    if ('goal' in line) {
      goals.set(line.day, line.goal)
      told.set(line.device ?? '', line.goal)
      return
    }
    const { sessionId, date, resourceType, resourceId, durationMs } = line.session
    sessionIds.add(sessionId)
    const ofDay = days.get(date) ?? []
    const known = ofDay.find((one) => one.resourceType === resourceType && one.resourceId === resourceId)
    const studied = { resourceType, resourceId, durationMs: durationMs + (known?.durationMs ?? 0) }
    days.set(date, [...ofDay.filter((one) => one !== known), studied])
  }
}
