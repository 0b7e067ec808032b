import { randomUUID } from 'node:crypto'
import { createClient, type Session, type SupabaseClient } from '@supabase/supabase-js'
import { WebSocket } from 'ws'
import { ask, readUser } from '../ask'
import type { Backend } from '../server'
import { settings } from '../settings'

/** The client library of the hosted backend, signed in for a device as the app does it. For tests. */
export async function connect(backend: Pick<Backend, 'url'>, deviceId: string = randomUUID()) {
  const client: SupabaseClient = createClient(`${backend.url}/data`, settings.TAVRINO_DATA_KEY, {
    auth: { storageKey: randomUUID(), autoRefreshToken: false, persistSession: false },
    realtime: { transport: WebSocket as never }, // older versions of Node have none of their own
  })
  await fetch(`${backend.url}/data/auth/v1/health`) // however long the database takes to open
  const { result } = await ask(backend, 'POST', '/v1/user/deviceLogin', { headers: { 'device-id': deviceId } })
  const { token } = result as { token: string }
  const { supabaseToken, supabaseUserId } = await readUser(backend, token)
  const session: Session = JSON.parse(Buffer.from(supabaseToken, 'base64').toString())
  const { error } = await client.auth.setSession(session)
  if (error) throw error
  return { client, session, userId: supabaseUserId }
}
