/*
 * Checks what `TodayStudy` shows when the server gives no detail, and how a chat gets its title.
 * Plain objects and functions take the place of its surroundings, so each case decides what
 * `load()` is told and then reads `state`.
 */
import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { success } from '#/base/Outcome'
import { Questions } from '#/base/timing/Questions'
import { dailyDetailSchema } from './DailyDetail'
import { TodayStudy } from './TodayStudy'

const records = { userId: 'me', get: async () => ({ ...success([]), isOld: false }) }

test('in a tunnel, the lesson that waits there is shown, and that the others are missing', async () => {
  const report = { sessionId: 's', resourceType: 'word', resourceId: 'b', activityType: 'word_memorize', durationMs: 5 }
  // The report of the 9th has to be left out, as today is the 10th: with both, the item would have
  // 10 ms instead of 5.
  const waiting = ['2026-03-09', '2026-03-10'].map((date) => ({ ...report, date }))
  const study = new TodayStudy(
    { today: '2026-03-10', getTodayDetail: async () => null },
    { getWaiting: async () => waiting, questions: new Questions() },
    records,
    async () => undefined,
  )
  await study.load()
  expect(study.state).toMatchObject({ status: 'failed', detail: { items: [{ resourceType: 'word', durationMs: 5 }] } })
})

test('a chat of today has the name that the learner gave the other one, if that is known', async () => {
  const items = ['COACH', 'SENTENCE_AGENT'].map((resourceId) => ({
    resourceType: 'chat',
    resourceId,
    resourceTitle: '',
  }))
  const detail = parse(dailyDetailSchema, { items })
  // `SENTENCE_AGENT` has no entry, so its lookup gives undefined and the item keeps its empty
  // title.
  const names: Record<string, string> = { COACH: 'Emily' }
  const study = new TodayStudy(
    { today: '2026-03-10', getTodayDetail: async () => detail },
    { getWaiting: async () => [], questions: new Questions() },
    records,
    async (id) => names[id],
  )
  await study.load()
  expect(study.state.detail?.items.map(({ resourceTitle }) => resourceTitle)).toEqual(['Emily', ''])
})
