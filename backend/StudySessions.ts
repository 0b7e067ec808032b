import type { DailyStudy } from '#/model/studytime/DailyStudy'
import type { StudyReport } from '#/model/studytime/StudyReport'
import type { StudyStats } from '#/model/studytime/StudyStats'
import type { ApiDatabase } from './ApiDatabase'
import { digest } from './digest'

/** What a learner was busy with on a day, and for how long. */
export type Studied = Pick<StudyReport, 'resourceType' | 'resourceId' | 'durationMs'>

interface Goal {
  /** It holds from that day on. */
  readonly day: string
  readonly minutes: number
}

const usualGoal = 5
const dayMs = 24 * 60 * 60 * 1000
const dayBefore = (day: string) => new Date(Date.parse(day) - dayMs).toISOString().slice(0, 10)

/** How long learners studied, and how much they had set themselves. Days are those of the learner's own clock, such as "2027-01-31". */
export class StudySessions {
  constructor(private readonly db: ApiDatabase) {}

  /** Each session counts once: the app sends it again when it missed the answer. */
  async add(accountId: string, ...sessions: readonly StudyReport[]) {
    const rows = sessions.map(({ sessionId, date, resourceType, resourceId, activityType, durationMs }) => ({
      ...{ accountId, sessionId, day: date },
      ...{ resourceType, resourceId, activityType, durationMs },
    }))
    await this.db.sql`insert into study_sessions ${this.db.sql(rows)} on conflict do nothing`
  }

  /**
   * A device tells its goal with every question. What it hasn't told before is the learner's new choice, which holds from that
   * day on. All else may be older than what the learner has chosen on another device.
   */
  async setGoal(accountId: string, day: string, minutes: number, deviceId: string) {
    const { sql } = this.db
    const device = digest(deviceId)
    await sql`
      with news as (
        select ${accountId}::uuid as account_id, ${minutes}::double precision as minutes
        where not exists (select from study_goals where account_id = ${accountId}) or ${minutes}::double precision <> coalesce(
          (select minutes from told_study_goals where account_id = ${accountId} and device = ${device}), ${usualGoal})
      ), told as (
        insert into told_study_goals (account_id, device, minutes) select account_id, ${device}, minutes from news
        on conflict (account_id, device) do update set minutes = excluded.minutes
      )
      insert into study_goals (account_id, day, minutes) select account_id, ${day}, minutes from news
      on conflict (account_id, day) do update set minutes = excluded.minutes`
  }

  /** Whether a learner has ever studied. */
  async has(accountId: string): Promise<boolean> {
    return (await this.db.sql`select from study_sessions where account_id = ${accountId} limit 1`).length > 0
  }

  /** The days with study, the first one first. */
  async daily(accountId: string, from = '', to = '9'): Promise<DailyStudy[]> {
    const { sql } = this.db
    const [days, goals] = await Promise.all([
      sql<Pick<DailyStudy, 'date' | 'studyDurationMs' | 'durationsByResourceType'>[]>`
        select day as date, sum(ms) as study_duration_ms, jsonb_object_agg(resource_type, ms) as durations_by_resource_type
        from (
          select day, resource_type, sum(duration_ms) as ms from study_sessions
          where account_id = ${accountId} and day between ${from} and ${to} group by day, resource_type
        ) as studied
        group by day order by day`,
      sql<Goal[]>`select day, minutes from study_goals where account_id = ${accountId} order by day`,
    ])
    return days.map((day) => {
      const goalMinutes = (goals.findLast((goal) => goal.day <= day.date) ?? goals[0])?.minutes ?? usualGoal
      return { ...day, goalMinutes, isCheckinSuccess: day.studyDurationMs >= goalMinutes * 60_000 }
    })
  }

  async stats(accountId: string, today: string): Promise<StudyStats> {
    const days = await this.daily(accountId)
    const reached = new Set(days.filter(({ isCheckinSuccess }) => isCheckinSuccess).map(({ date }) => date))
    let currentCheckinStreak = 0
    // Today can still be reached.
    for (let day = reached.has(today) ? today : dayBefore(today); reached.has(day); day = dayBefore(day))
      currentCheckinStreak++
    const durationsByResourceType: Record<string, number> = {}
    for (const day of days)
      for (const [type, durationMs] of Object.entries(day.durationsByResourceType))
        durationsByResourceType[type] = (durationsByResourceType[type] ?? 0) + durationMs
    return {
      totalStudyDurationMs: days.reduce((sum, { studyDurationMs }) => sum + studyDurationMs, 0),
      totalActiveDays: days.length,
      totalCheckinDays: reached.size,
      currentCheckinStreak,
      durationsByResourceType,
    }
  }

  /** What was studied last comes last. */
  studiedOn(accountId: string, date: string): Promise<Studied[]> {
    return this.db.sql<Studied[]>`
      select resource_type, resource_id, sum(duration_ms) as duration_ms from study_sessions
      where account_id = ${accountId} and day = ${date} group by resource_type, resource_id order by max(added_at)`
  }
}
