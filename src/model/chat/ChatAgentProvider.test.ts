import { expect, test } from 'vitest'
import { duringNext } from '#/base/timing/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import { FakePreferences } from '#/platform/Preferences'
import type { ChatAgent } from './ChatAgent'
import { ChatAgentProvider } from './ChatAgentProvider'
import { ChatRepository } from './ChatRepository'

test('what the learner changes about the coach while the list is on its way stays', async () => {
  let coach: unknown = { name: 'Emily', agentType: 'COACH', userAgentID: 'coach' }
  const http = new FakeHttp((path, { json }) => {
    if (path.endsWith('/save')) coach = json
    return { code: 200, result: path.endsWith('/list') ? { records: [coach] } : coach }
  })
  const agents = new ChatAgentProvider(new ChatRepository(http as never), new FakePreferences())
  await agents.refreshData()
  duringNext(http, 'request', () => agents.save({ ...(agents.coachChatAgent as ChatAgent), name: 'Ben' }))
  await agents.refreshData()
  expect(agents.coachChatAgent?.name).toBe('Ben')
})
