import { beforeEach, expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { GlossarySubtype } from '#/model/telemetry/glossarySignal'
import { type GlossaryEvent, GlossaryTelemetry } from './GlossaryTelemetry'

let events: GlossaryEvent[]
let clock: FakeClock
let telemetry: GlossaryTelemetry
beforeEach(() => {
  events = []
  clock = new FakeClock()
  telemetry = new GlossaryTelemetry(async (event) => events.push(event), clock)
})
const sent = async () => {
  await clock.advance(0)
  return events.splice(0)
}
const kinds = (list: GlossaryEvent[]) => list.map(({ tags }) => tags.signal_kind)

test('says once that the word books are in use, and counts what came of them when the app leaves', async () => {
  telemetry.flushForegroundSession()
  telemetry.record('wordMutation', 'completedObserved', 'favorite')
  telemetry.record('wordMutation', 'completedObserved', 'favorite')
  telemetry.record('wordMutation', 'ambiguousUnknown', 'unfavorite')
  telemetry.flushForegroundSession()
  const all = await sent()
  expect(kinds(all)).toEqual(['moduleSeen', 'rollup'])
  expect(all[1]).toMatchObject({
    level: 'info',
    fingerprint: ['glossary', 'rollup', 'all', 'summary'],
    contexts: {
      glossary: {
        counts: { wordMutation: { completedObserved: 2, ambiguousUnknown: 1 } },
        subtype_counts: { 'wordMutation.favorite.completedObserved': 2, 'wordMutation.unfavorite.ambiguousUnknown': 1 },
      },
    },
  })
})

test('reports each failure once and five at most, until the app comes back to the front', async () => {
  const subtypes: GlossarySubtype[] = ['createBook', 'createBook', 'renameBook', 'deleteBook', 'favorite', 'moveWords']
  for (const subtype of [...subtypes, 'clearWords' as const])
    telemetry.record('bookLifecycle', 'definiteError', subtype)
  telemetry.recordIntegrity()
  expect(kinds(await sent())).toEqual(['moduleSeen', ...Array(5).fill('failure')])
  telemetry.flushForegroundSession()
  telemetry.recordIntegrity()
  expect(kinds(await sent())).toEqual(['rollup', 'moduleSeen', 'integrity'])
})

test.each([
  [0, 'zero'],
  [1, 'one'],
  [10, 'twoToTen'],
  [11, 'elevenToHundred'],
  [101, 'overHundred'],
])('of %i words it tells only "%s"', async (itemCount, bucket) => {
  const details = { failureClass: 'persistenceUnconfirmed', itemCount } as const
  telemetry.record('wordMutation', 'ambiguousUnknown', 'importWords', details)
  expect((await sent())[1]).toMatchObject({
    tags: { operation: 'wordMutation', failure_class: 'persistenceUnconfirmed' },
    contexts: { glossary: { item_count_bucket: bucket } },
  })
})
