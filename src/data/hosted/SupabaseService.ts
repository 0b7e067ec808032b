import type { Session, SupabaseClient } from '@supabase/supabase-js'
import { parseJson } from '#/base/json'
import { log, logWarning } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Hosts } from '#/data/network/Hosts'
import type { Secrets } from '#/platform/Secrets'

/** The learner, as far as the hosted backend is concerned. */
export interface HostedLearner {
  /** The learner's id there, once it is known. */
  readonly userId: string | undefined
  /** The session that came with the account, as JSON text. */
  readonly sessionJson: string
  /** Asks the API for a new one. */
  renew(): Promise<void>
}

/** Why the hosted backend didn't do what it was asked. */
export interface HostedFailure {
  /** "unreached": it can't answer now, and may do it later. "refused": it said no, and would do so again. */
  readonly kind: 'unreached' | 'refused'
  readonly message: string
}

interface Answer<Data> {
  readonly data: Data
  readonly error: { readonly message: string; readonly code?: string } | null
  readonly status: number
}

/** Too late, too many, a session that has just ended, or a server that isn't the backend itself. */
const isPassing = (status: number) => [0, 401, 408, 429].includes(status) || status > 500

/**
 * The database was busy: it took too long, or two changes were in each other's way. By the classes of its error codes; what
 * fails without any didn't get as far as the database.
 */
const isBusy = (status: number, code?: string) => (code ? /^(40|55|57|58)...$/.test(code) : status === 500)

/** It lacks a procedure, a table or a column. The app may be newer than the backend, which gets it in a moment. */
const isBehind = (code = '') => ['PGRST202', 'PGRST204', 'PGRST205', '42P01', '42703'].includes(code)

/**
 * A firewall on the way may refuse a whole network, such as that of a VPN, or only what somebody has written: then a harmless
 * question gets its answer, and nothing else has to wait for that text.
 */
const isLetThrough = async (client: SupabaseClient) =>
  (await client.from('user_settings').select('user_id').limit(1)).error === null

const isUnreached = (error: { readonly name: string } | null) => error?.name === 'AuthRetryableFetchError'

/**
 * Has the client work out by its own clock when a session ends. On a phone that is hours ahead, each one would seem to have
 * ended as soon as it came, and every request would get two new ones first.
 */
function withoutEnds(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    const answer = await send(input, init)
    if (!answer.ok || !String(input).includes('/auth/v1/token?')) return answer
    const { expires_at: _, ...session } = await answer.json()
    return Response.json(session)
  }
}

/**
 * The hosted backend with the learners' data. Its client is loaded when it is first needed; it keeps the session of whoever
 * uses the app and renews it.
 */
export class SupabaseService {
  #client: Promise<SupabaseClient> | undefined
  #session: Promise<Session | undefined> | undefined
  /** The session that came with the account when it was last looked at. The client's own may be newer, but not older. */
  #sessionJson: string | undefined

  constructor(
    /** Read when the client is made; a change takes effect at the next start. */
    private readonly project: { readonly url: string; readonly key: string },
    readonly learner: HostedLearner,
    private readonly secrets: Pick<Secrets, 'getItem' | 'setItem' | 'removeItem'>,
    private readonly device: { readonly network: string },
    private readonly hosts: Pick<Hosts, 'of'>,
    private readonly send: typeof fetch,
  ) {}

  get client(): Promise<SupabaseClient> {
    this.#client ??= this.#load().catch((exception) => {
      this.#client = undefined // the network may be back at the next question
      throw exception
    })
    return this.#client
  }

  /** The learner's session; none while nobody is known there or while it can't be renewed. */
  getSession(): Promise<Session | undefined> {
    this.#session ??= this.#findSession().finally(() => {
      this.#session = undefined
    })
    return this.#session
  }

  /** For a session that a server refuses though it seemed to last. False when there is no other. */
  async renewSession(): Promise<boolean> {
    try {
      const { data } = await (await this.client).auth.refreshSession()
      return data.session !== null
    } catch {
      return false // the client couldn't be loaded
    }
  }

  /** Asks as the learner: `ask((client) => client.from('user_settings').select())`. */
  async ask<Data>(
    question: (client: SupabaseClient) => PromiseLike<Answer<Data>>,
  ): Promise<Outcome<Data, HostedFailure>> {
    const { userId } = this.learner
    if (this.device.network === 'none') return refusal({ kind: 'unreached', message: 'There is no connection' })
    const host = this.hosts.of(this.project.url)
    if (await host.isSilent()) return refusal({ kind: 'unreached', message: 'Nobody answers' })
    try {
      const client = await this.client
      // Somebody else may have come while it was being opened. To renew a session, the client tries for half a minute.
      if (userId && (await host.untilSilence(this.getSession()))?.user.id !== userId)
        return refusal({ kind: 'unreached', message: 'There is no session' })
      let answer = await question(client)
      if (answer.status === 401 && userId) {
        await this.renewSession() // by a clock that is slow, the old one seemed to last
        answer = await question(client)
      }
      const { data, error, status } = answer
      if (!error) return success(data)
      const isLater =
        isPassing(status) ||
        isBusy(status, error.code) ||
        isBehind(error.code) ||
        (status === 403 && !error.code && !(await isLetThrough(client)))
      return refusal({ kind: isLater ? 'unreached' : 'refused', message: error.message })
    } catch (exception) {
      return refusal({ kind: 'unreached', message: String(exception) })
    }
  }

  async #load(): Promise<SupabaseClient> {
    const { createClient } = await import('@supabase/supabase-js')
    const { url, key } = this.project
    return createClient(url, key, {
      auth: { storage: this.secrets, storageKey: 'supabase_session', flowType: 'pkce' },
      global: { fetch: withoutEnds(this.send) },
    })
  }

  /** Begins again when somebody else comes meanwhile: those who ask for the next learner wait for this answer, too. */
  async #findSession(): Promise<Session | undefined> {
    const { userId } = this.learner
    const session = await this.#openSession()
    return userId === this.learner.userId ? session : this.#findSession()
  }

  async #openSession(): Promise<Session | undefined> {
    const client = await this.client.catch(() => undefined)
    if (!client) return undefined // its script got lost on its way
    const { userId, sessionJson } = this.learner
    const isReplaced = this.#sessionJson !== undefined && this.#sessionJson !== sessionJson
    this.#sessionJson = sessionJson
    const { auth } = client
    const { data, error } = await auth.getSession() // renews one that has expired
    if (data.session && data.session.user.id !== userId) {
      await auth.signOut({ scope: 'local' }) // only this one: the learner may be signed in elsewhere
      log('User session cleared')
    } else if (!isReplaced && (data.session || isUnreached(error))) return data.session ?? undefined
    return userId ? this.#signIn(auth) : undefined
  }

  /** With the session that came with the account or, when that has ended, with a new one. */
  async #signIn(auth: SupabaseClient['auth'], isRenewed = false): Promise<Session | undefined> {
    const given = parseJson(this.learner.sessionJson) as Session | undefined
    if (given) {
      const { data, error } = await auth.setSession(given)
      if (data.session) {
        log('User session recovered from JSON')
        return data.session.user.id === this.learner.userId ? data.session : undefined
      }
      logWarning(`Warning: Failed to update user session: ${error}`)
      if (isUnreached(error)) return undefined
    }
    if (isRenewed) return undefined
    await this.learner.renew()
    return this.#signIn(auth, true)
  }
}
