import { createHash } from 'node:crypto'
import { type InferOutput, maxLength, pipe, string } from 'valibot'
import { generateVAPIDKeys, type RequestOptions, sendNotification } from 'web-push'
import { record } from '#/base/schema'
import type { ApiDatabase } from './ApiDatabase'
import type { Account } from './accounts/Accounts'
import type { Hosted } from './hosted/Hosted'
import { settings } from './settings'

const short = pipe(string(), maxLength(1000))

/** How a browser is reached, as it says itself. */
export type PushSubscription = InferOutput<typeof pushSubscriptionSchema>
export const pushSubscriptionSchema = record({ endpoint: short, keys: record({ p256dh: short, auth: short }) })

/** The services of the browsers' makers. Anything else could be a machine beside this one. */
const pushHosts = /(^|\.)(googleapis\.com|push\.services\.mozilla\.com|notify\.windows\.com|push\.apple\.com)$/

interface Keys {
  readonly publicKey: string
  readonly privateKey: string
}

interface Phone {
  readonly token: string
  readonly subscription: PushSubscription
}

interface Message {
  readonly id: number
  readonly user_id: string | null
  readonly title: string
  readonly content: string | null
}

const pauseMs = 10_000
/** More would exhaust the connections of this machine. */
const phonesAtOnce = 100
/** Beyond it, a phone that was off finds the message in the inbox. */
const keptSeconds = 24 * 60 * 60

/** Sends new messages of the inbox to phones on which the app is closed. */
export class PushMessages {
  readonly #timer = setInterval(() => this.#look(), pauseMs).unref()

  constructor(
    private readonly db: ApiDatabase,
    private readonly hosted: Pick<Hosted, 'ask'>,
    private readonly send = sendNotification,
  ) {}

  async publicKey(): Promise<string> {
    return (await this.#keys()).publicKey
  }

  /** The token of a phone, which belongs to this account from now on; none for one that can't be reached. */
  async subscribe({ id }: Account, subscription: PushSubscription): Promise<string | undefined> {
    const { endpoint } = subscription
    if (!URL.canParse(endpoint)) return undefined
    const { protocol, hostname, port } = new URL(endpoint)
    if (protocol !== 'https:' || port || !pushHosts.test(hostname)) return undefined
    const token = createHash('sha256').update(endpoint).digest('hex')
    await this.db.sql`
      insert into push_phones ${this.db.sql({ token, accountId: id, subscription })}
      on conflict (token) do update set account_id = excluded.account_id, subscription = excluded.subscription`
    this.#look()
    return token
  }

  /**
   * Sends what has been written since the last time; of several servers, one does it. What goes to everybody holds up no other
   * message.
   */
  async sendNew(): Promise<void> {
    // They count as sent from now on: a message that is lost is in the inbox, one that comes again and again is a nuisance.
    const messages: Message[] = await this.hosted.ask('/rest/v1/rpc/take_new_notifications', {})
    await Promise.all(messages.map((message) => this.#sendToAll(message)))
  }

  close() {
    clearInterval(this.#timer)
  }

  #look() {
    this.sendNew().catch((error) => console.warn('New messages can’t be sent:', error))
  }

  /** They are made when they are first needed. */
  async #keys(): Promise<Keys> {
    const [known] = await this.db.sql<Keys[]>`select * from push_state`
    if (known) return known
    // Another server may be as quick.
    await this.db.sql`insert into push_state ${this.db.sql(generateVAPIDKeys())} on conflict do nothing`
    return this.#keys()
  }

  async #sendToAll({ id, user_id, title, content }: Message) {
    const link = `${settings.TAVRINO_LINK_SCHEME}://notifications/${id}`
    const text = JSON.stringify({ id, title, body: content ?? '', link })
    const { publicKey, privateKey } = await this.#keys()
    const vapidDetails = { subject: `mailto:${settings.TAVRINO_SUPPORT_EMAIL}`, publicKey, privateKey }
    for (let last: string | undefined = ''; last !== undefined; ) {
      const { sql } = this.db
      const only = user_id
        ? sql`and account_id in (select id from accounts where supabase_user_id = ${user_id})`
        : sql``
      const phones: Phone[] = await sql<Phone[]>`
        select token, subscription from push_phones where token > ${last} ${only} order by token limit ${phonesAtOnce}`
      await Promise.all(phones.map((phone) => this.#sendTo(phone, text, vapidDetails)))
      last = phones.at(-1)?.token
    }
  }

  async #sendTo({ token, subscription }: Phone, text: string, vapidDetails: RequestOptions['vapidDetails']) {
    try {
      await this.send(subscription, text, { vapidDetails, TTL: keptSeconds, timeout: pauseMs })
    } catch (error) {
      const { statusCode } = error as { statusCode?: number }
      if (statusCode === 404 || statusCode === 410)
        await this.db.sql`delete from push_phones where token = ${token}` // the learner wants no more
      else console.warn(`A message doesn't reach a phone: ${statusCode ?? 'no answer'}`)
    }
  }
}
