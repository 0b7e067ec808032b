/*
 * Puts together the whole store of one device for a test: test databases, a fake clock, fake
 * secrets and hosts, and a real SupabaseService that talks to a running local backend. The
 * services share one learner object, which is empty until signIn has fetched a token and, through
 * renew, the session and the user id. So a test calls signIn before anything that needs a learner.
 * Each phone gets a random device id, so two phones on one backend are two learners unless signIn
 * is given the same id.
 */
import { randomUUID } from 'node:crypto'
import { WebSocket } from 'ws'
import { ask, readUser } from '#/../backend/ask'
import type { Backend } from '#/../backend/server'
import { settings } from '#/../backend/settings'
import { FakeClock } from '#/base/Clock'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import { HostedTables } from '#/data/hosted/HostedTables'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { FakeHosts } from '#/data/network/Hosts'
import { Outboxes } from '#/data/outbox/Outboxes'
import type { Remote } from '#/platform/remote'
import { FakeSecrets } from '#/platform/Secrets'
import { LearnerChanges } from './LearnerChanges'
import { LocalRecords } from './LocalRecords'
import { RepositoryService } from './RepositoryService'

globalThis.WebSocket ??= WebSocket as never // the client library wants one, and older versions of Node have none

export type Phone = Awaited<ReturnType<typeof openPhone>>

/** The store of a phone with databases of its own and the real client of a local backend. */
export async function openPhone(backend: Backend) {
  const { databases, preferences } = await openTestDatabases()
  const tables = databases as unknown as Remote<LocalDatabases>
  const clock = new FakeClock()
  const device = { network: 'wifi' }
  const deviceId = randomUUID()
  // The API's token from the latest signIn. It is kept apart from the learner because renew needs
  // it again for each fresh session.
  let token = ''
  // Changed in place and never replaced, because the services below are given this very object
  // before anybody has signed in.
  const learner = {
    userId: undefined as string | undefined,
    sessionJson: '',
    async renew() {
      const { supabaseToken, supabaseUserId } = await readUser(backend, token)
      // The session comes as JSON text wrapped in Base64 and is unwrapped here.
      learner.sessionJson = Buffer.from(supabaseToken, 'base64').toString()
      learner.userId = supabaseUserId
    },
  }
  /** Each device has an account of its own. */
  async function signIn(id: string = deviceId): Promise<string> {
    const { result } = await ask(backend, 'POST', '/v1/user/deviceLogin', { headers: { 'device-id': id } })
    // Must be set before renew, which reads the user with this token.
    token = (result as { token: string }).token
    await learner.renew()
    return learner.userId ?? ''
  }
  const project = { url: `${backend.url}/data`, key: settings.TAVRINO_DATA_KEY }
  const secrets = new FakeSecrets()
  const hosts = new FakeHosts(clock)
  const send: typeof fetch = (input, init) => {
    // The input may be an address or a Request with headers of its own. Wrapping it in a new
    // Request keeps those and lets one more be added.
    const request = new Request(input, init)
    request.headers.set('Timezone', Intl.DateTimeFormat().resolvedOptions().timeZone) // as the app does
    return fetch(request)
  }
  /** The client as the next start of the app makes it. */
  const restart = () => new SupabaseService(project, learner, secrets, device, hosts, send)
  // The client of the first start. A later restart() makes another one over the same learner,
  // secrets, device and hosts, while the repository goes on using this one.
  const supabase = restart()
  const hosted = new HostedTables(supabase)
  const records = new LocalRecords(tables)
  const changes = new LearnerChanges(learner, hosted, records, tables.waitingDB, clock)
  const outboxes = new Outboxes(preferences, tables.waitingDB.itemTable, clock)
  const repository = new RepositoryService(learner, records, changes, hosted)
  return { databases, preferences, outboxes, repository, supabase, restart, device, deviceId, signIn, clock }
}
