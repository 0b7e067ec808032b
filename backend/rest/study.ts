/*
 * Takes in study sessions and goals and gives back totals, lists by day and the progress of a
 * week. The sessions stay behind `c.var.studySessions`, reached with the id of the account that
 * `needsAccount` lets through. Days travel as YYYY-MM-DD text by the learner's clock and become
 * numbers where they must be counted. The detail of one day joins its sessions with the names of
 * books, articles and libraries.
 */
import { type Context, Hono } from 'hono'
import type { DailyDetail } from '#/model/studytime/DailyDetail'
import { studyReportSchema } from '#/model/studytime/StudyReport'
import { answer, type Env, needsAccount, readBody, unreadable } from '../answers'
import { titleOf } from '../articles/titles'
import { listLibraries, textsOf } from '../libraries/contents'
import type { Studied } from '../StudySessions'

/** Where the hosted project keeps what learners study. */
const tables: Readonly<Record<string, string>> = { word: 'user_glossary_books', sentence: 'user_sentence_books' }

/** The names of the learner's books by their ids. Without them, the app says what kind of thing it was. */
async function findTitles(c: Context<Env>, studied: readonly Studied[]): Promise<Map<string, string>> {
  const { supabaseUserId } = c.var.account
  const used = Object.entries(tables).filter(([type]) => studied.some(({ resourceType }) => resourceType === type))
  if (!supabaseUserId) return new Map()
  try {
    // One failed table rejects the whole `Promise.all`, so the names of both kinds of books are
    // then missing.
    const rows = await Promise.all(used.map(([, table]) => c.var.hosted.rowsOf(supabaseUserId, table, 'id,name')))
    // The ids become text because `resourceId` is looked up as text: 7 and '7' would be different
    // keys of the map.
    return new Map(rows.flat().map(({ id, name }) => [String(id), String(name ?? '')]))
  } catch (error) {
    console.warn('The names of the books are missing:', error)
    return new Map()
  }
}

/** By the learner's own clock: the app tells its time zone with every request. */
function todayOf(c: Context): string {
  // The Swedish locale writes a day as YYYY-MM-DD, which `Date.parse` reads as midnight UTC. That
  // keeps `dayNumber` whole.
  const dayIn = (timeZone: string) => new Date().toLocaleDateString('sv', { timeZone })
  try {
    return dayIn(c.req.header('timezone') || 'UTC')
  } catch {
    return dayIn('UTC') // a zone that this machine doesn't know
  }
}

const dayMs = 24 * 60 * 60 * 1000
const dayNumber = (date: string) => Date.parse(date) / dayMs
const goalDays = 7

/** Study time: what the app reports, and what it adds up to. */
export const study = new Hono<Env>()
  .use('/v1/study/*', needsAccount, async (c, next) => {
    // A goal that is missing or no number fails `goal > 0` and changes nothing. It is stored
    // before `next()`, so the statistics of the same request are read after it.
    const goal = Number(c.req.query('goalMinutes') ?? 0)
    const device = c.req.header('device-id') ?? ''
    if (goal > 0) await c.var.studySessions.setGoal(c.var.account.id, todayOf(c), goal, device)
    return next()
  })
  .post('/v1/study/session', async (c) => {
    const report = await readBody(c, studyReportSchema)
    if (!report) return unreadable(c)
    await c.var.studySessions.add(c.var.account.id, report)
    return answer(c)
  })
  .get('/v1/study/stats', async (c) => {
    const today = c.req.query('today') ?? todayOf(c)
    return answer(c, await c.var.studySessions.stats(c.var.account.id, today))
  })
  .get('/v1/learn/user/progress', needsAccount, async (c) => {
    // The goal is a week, and after it the next one.
    const days = (await c.var.studySessions.daily(c.var.account.id)).map(({ date }) => dayNumber(date))
    const today = dayNumber(todayOf(c))
    // Goes back from today to the start of the current week, counted from the first day of study,
    // so `daily` must put the oldest day first. With first day 100 and today 116, 16 % 7 is 2: the
    // week starts at 114 and today is its day 3. Without any study, today is day 1.
    const start = today - ((today - (days[0] ?? today)) % goalDays)
    const finishedDays = days.filter((day) => day >= start).length
    return answer(c, { currentDays: today - start + 1, finishedDays, totalDays: goalDays, studyToPageUrl: null })
  })
  .get('/v1/study/daily', async (c) => {
    const { from, to } = c.req.query()
    return answer(c, { items: await c.var.studySessions.daily(c.var.account.id, from, to) })
  })
  .get('/v1/study/daily-detail', async (c) => {
    const studied = await c.var.studySessions.studiedOn(c.var.account.id, c.req.query('date') ?? '')
    const titles = await findTitles(c, studied)
    // The empty arrays vanish in `flatMap`, so that just the ids of articles stay.
    const ids = studied.flatMap(({ resourceType, resourceId }) => (resourceType === 'article' ? resourceId : []))
    const articles = await c.var.articles.shelves.findAll(c.var.account, ids)
    const libraries = await listLibraries(c)
    const detail: DailyDetail = {
      totalStudyDurationMs: studied.reduce((sum, { durationMs }) => sum + durationMs, 0),
      items: studied.map((item) => {
        const article = articles.find(({ id }) => id === item.resourceId)
        const library = article && libraries.find(({ articleIds }) => articleIds.includes(article.id))
        return {
          ...item,
          resourceTitle: (article ? titleOf(c, article) : titles.get(item.resourceId)) ?? '',
          resourceSubtitle: null,
          albumId: library?.id ?? null,
          albumName: library ? textsOf(c, library).name : null,
        }
      }),
    }
    return answer(c, detail)
  })
