/*
 * Runs the analytics service, the experiment assignment and the search session against fakes. The
 * first two tests go through SensorsAnalyticsService and LocalAnalyticsClient down to the JSON of
 * each request; the other two pass in a `track` function of their own and compare what it
 * collected. The clock is moved by hand, so waiting times can be checked to the millisecond.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import type { ProfileStore } from '#/model/profile/ProfileStore'
import { FakePreferences } from '#/platform/Preferences'
import { LocalAnalyticsClient } from './LocalAnalyticsClient'
import { SearchExperimentAssignment } from './SearchExperimentAssignment'
import { SearchTelemetrySession } from './SearchTelemetrySession'
import { type AnalyticsEvent, SensorsAnalyticsService } from './SensorsAnalyticsService'

test('events go together after 15 seconds, stay until they have arrived, and hold no secrets', async () => {
  const clock = new FakeClock()
  // The fake reads this variable at each request, so a later change decides the next answer.
  let code = 503
  const http = new FakeHttp(() => ({ code }))
  const analytics = new SensorsAnalyticsService(async () => new LocalAnalyticsClient(http), clock)
  void analytics.login('ann')
  analytics.track('opened', { url: '/a?token=abc' })
  analytics.track('closed')
  // One millisecond short of the flush interval nothing may have gone out.
  await clock.advance(14_999)
  expect(http.requests).toEqual([])
  await clock.advance(1)
  // The first request got 503, which the client takes as unreached, so both events are waiting
  // again for this flush.
  code = 200
  await analytics.flush()
  const bodies = http.requests.map(({ options }) => options.json as { userId: string; events: AnalyticsEvent[] })
  expect(bodies.map(({ userId, events }) => [userId, ...events.map(({ event }) => event)])).toEqual([
    ['ann', 'opened', 'closed'],
    ['ann', 'opened', 'closed'],
  ])
  expect(bodies[0]?.events[0]?.properties).toEqual({ url: '/a?token=[Filtered]' })
  // The queue is empty after the success, so no third request follows.
  await analytics.flush()
  expect(http.requests).toHaveLength(2)
})

// The first row has no refusal; in the second one the first request gets 503.
test.each([[[]], [[503]]])('events count for whoever used the app when they happened: %s', async (refusals) => {
  // A copy, because shift empties it while the length of `refusals` is still needed below.
  const codes: number[] = [...refusals]
  const http = new FakeHttp(() => ({ code: codes.shift() ?? 200 }))
  const analytics = new SensorsAnalyticsService(async () => new LocalAnalyticsClient(http), new FakeClock())
  for (const learner of ['ann', 'ben']) {
    void analytics.login(learner)
    void analytics.bind('$identity_login_id', learner)
    analytics.track(`by ${learner}`)
    // unbind flushes before it drops the identity, so the event is tied to the learner who is
    // leaving. If that request is refused, the event goes out later, still under the old user id
    // and identities.
    await analytics.unbind('$identity_login_id', learner)
  }
  await analytics.flush()
  // Leaves out the refused attempt, so both rows expect the same two requests.
  expect(http.requests.slice(refusals.length).map(({ options }) => options.json)).toMatchObject([
    { userId: 'ann', identities: { $identity_login_id: 'ann' }, events: [{ event: 'by ann' }] },
    { userId: 'ben', identities: { $identity_login_id: 'ben' }, events: [{ event: 'by ben' }] },
  ])
})

const experiment = 'exp-0412-search-ux'
const key = 'search_experiment_assignment_v1'

// Each row holds a name, the stored JSON, the server's answer and the expected part of the event.
// In the second row the 500 doesn't matter, as the cache spares the request. In the third, both
// the cache and the answer name another experiment, so "control" results although both say
// "variant_a".
test.each<[string, string | undefined, ResultData, object]>([
  [
    'the server decides',
    undefined,
    { code: 200, result: { exp_id: experiment, variant: 'variant_a', split_percent: 50 } },
    { variant: 'variant_a', assignment_source: 'backend', split_percent: 50 },
  ],
  [
    'the decision stays',
    JSON.stringify({ exp_id: experiment, variant: 'variant_a' }),
    { code: 500 },
    { variant: 'variant_a', assignment_source: 'cache' },
  ],
  [
    'another experiment was cached and is answered',
    JSON.stringify({ exp_id: 'exp-1', variant: 'variant_a' }),
    { code: 200, result: { exp_id: 'exp-1', variant: 'variant_a' } },
    { variant: 'control', assignment_source: 'fallback_control' },
  ],
])('the variant of the search: %s', async (_, cached, answer, expected) => {
  const preferences = new FakePreferences(cached === undefined ? {} : { [key]: cached })
  const events: object[] = []
  const assignment = new SearchExperimentAssignment(
    new FakeHttp(() => answer),
    preferences,
    { state: { user: null } } as unknown as ProfileStore,
    { track: (event, properties) => void events.push({ event, ...properties }) },
  )
  await assignment.ensureAssigned()
  // The second call must add no event.
  await assignment.ensureAssigned()
  const facts = { event: 'experiment_assigned', exp_id: experiment, user_id: 'anonymous-device' }
  expect(events).toEqual([{ ...facts, ...expected }])
  const { variant } = expected as { variant: string }
  // The outcome is stored in each case, the fallback included.
  expect(preferences.getJson(key)).toEqual({ exp_id: experiment, variant })
  expect(assignment.currentOrCachedVariantOrControl).toBe(variant)
})

test('a search is measured until the learner opens a word, goes on or leaves', async () => {
  const clock = new FakeClock()
  const events: string[] = []
  // Joins the name and the property values in the order in which the session lists them, which the
  // expected lines rely on.
  const track = (event: string, properties = {}) => void events.push([event, ...Object.values(properties)].join(' '))
  const session = new SearchTelemetrySession({ track }, clock)
  session.trackTriggered('aple', true)
  session.trackTriggered('appl', false)
  // "appl" has replaced this query, so the result leaves no event.
  session.trackResultShown('aple', 5, 0) // too late
  session.trackResultShown('appl', 5, 0)
  session.trackZeroResultCtaClicked('feedback_word', 'variant_a')
  await clock.advance(2000)
  session.flushAbandonedIfEligible()
  // The first flush has cleared the query, so neither this one nor the click after it is tracked.
  session.flushAbandonedIfEligible()
  session.trackZeroResultCtaClicked('feedback_word', 'variant_a')
  session.trackTriggered('apple', false)
  session.trackResultShown('apple', 5, 3)
  // An opened word keeps the flush below from reporting the search as abandoned.
  session.openWord()
  session.flushAbandonedIfEligible()
  // The session id is the start time in milliseconds times 1000, hence the three zeros at its end.
  // The 2000 is the time that the clock was advanced after the result.
  expect(events).toEqual([
    'search_triggered aple manual true',
    'search_triggered appl manual false',
    'search_result_shown appl 0 5',
    'search_result_zero appl',
    `zero_result_cta_clicked ${experiment} variant_a appl feedback_word 0 search-${Date.UTC(2027, 0, 1)}000`,
    'search_abandoned appl 0 2000',
    'search_triggered apple manual false',
    'search_result_shown apple 3 5',
  ])
})
