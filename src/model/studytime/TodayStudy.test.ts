import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { success } from '#/base/Outcome'
import { Questions } from '#/base/timing/Questions'
import { dailyDetailSchema } from './DailyDetail'
import { TodayStudy } from './TodayStudy'

test('a chat of today has the name that the learner gave the other one, if that is known', async () => {
  const items = ['COACH', 'SENTENCE_AGENT'].map((resourceId) => ({
    resourceType: 'chat',
    resourceId,
    resourceTitle: '',
  }))
  const detail = parse(dailyDetailSchema, { items })
  const names: Record<string, string> = { COACH: 'Emily' }
  const study = new TodayStudy(
    { today: '2026-03-10', getTodayDetail: async () => detail },
    { getWaiting: async () => [], questions: new Questions() },
    { userId: 'me', get: async () => ({ ...success([]), isOld: false }) },
    async (id) => names[id],
  )
  await study.load()
  expect(study.state.detail?.items.map(({ resourceTitle }) => resourceTitle)).toEqual(['Emily', ''])
})
