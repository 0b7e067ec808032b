import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import { HttpManager } from '#/data/http/HttpManager'
import { studyRoutes } from '#/features/study'
import { ProfileStore } from '#/model/profile/ProfileStore'
import type { StudyReport } from '#/model/study/StudyReport'
import { StudySessionService } from '#/model/study/StudySessionService'
import { Device } from '#/platform/Device'
import { FakePreferences, Preferences } from '#/platform/Preferences'
import { RouteTable } from '#/ui/navigator'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'

test('minutes studied without a network count as soon as there is one', async () => {
  const { navigator, services, clock } = await renderStack(null)
  const counted = new Map<string, StudyReport>()
  let isOffline = true
  const http = new FakeHttp((path, { json }) => {
    if (isOffline) return { code: -1 }
    if (json) counted.set(String(json.sessionId), json as StudyReport)
    const studyDurationMs = [...counted.values()].reduce((sum, { durationMs }) => sum + durationMs, 0)
    return { code: 200, result: path.endsWith('/daily') ? { items: [{ studyDurationMs }] } : {} }
  })
  const preferences = new FakePreferences()
  services
    .add(Clock, () => clock)
    .add(Device, () => ({ state: 'resumed', onState: () => () => {} }) as unknown as Device)
    .add(HttpManager, () => http as unknown as HttpManager)
    .add(Preferences, () => preferences)
    .add(
      ProfileStore,
      () => ({ state: { user: { id: 'anna' } }, subscribe: () => () => {} }) as unknown as ProfileStore,
    )
  navigator.open({ content: new RouteTable(studyRoutes, () => null).build('/home/mine') })
  const today = page.getByRole('button', { name: 'Today Study Time' })

  const sessions = services.get(StudySessionService)
  sessions.startSession('word_player', 'book', 'word')
  await clock.advance(4 * 60_000)
  sessions.endSession()
  expect(preferences.get('study_session_offline_queue_v2')).toContain('"durationMs":240000')
  await expect.element(today).toHaveTextContent('0 minutes')

  isOffline = false
  sessions.startSession('word_memorize', 'book', 'word')
  await clock.advance(6 * 60_000)
  sessions.endSession()
  await drag(today.element(), [0, 300])
  await expect.element(today).toHaveTextContent('10 minutes')
  expect(preferences.keys()).not.toContain('study_session_offline_queue_v2')
})
