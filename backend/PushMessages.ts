import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { type InferOutput, maxLength, pipe, string } from 'valibot'
import { generateVAPIDKeys, sendNotification } from 'web-push'
import { record } from '#/base/schema'
import type { Account, Accounts } from './accounts/Accounts'
import type { Hosted } from './hosted/Hosted'
import { replaceFile } from './replaceFile'
import { settings } from './settings'

const short = pipe(string(), maxLength(1000))

/** How a browser is reached, as it says itself. */
export type PushSubscription = InferOutput<typeof pushSubscriptionSchema>
export const pushSubscriptionSchema = record({ endpoint: short, keys: record({ p256dh: short, auth: short }) })

/** The services of the browsers' makers. Anything else could be a machine beside this one. */
const pushHosts = /(^|\.)(googleapis\.com|push\.services\.mozilla\.com|notify\.windows\.com|push\.apple\.com)$/

interface Saved {
  readonly keys: { readonly publicKey: string; readonly privateKey: string }
  /** By their tokens. */
  readonly phones: Record<string, { readonly accountId: string; readonly subscription: PushSubscription }>
  /** The newest message that has been sent. */
  lastId: number | null
}

interface Message {
  readonly id: number
  readonly user_id: string | null
  readonly title: string
  readonly content: string | null
}

const pauseMs = 10_000
/** Beyond it, a phone that was off finds the message in the inbox. */
const keptSeconds = 24 * 60 * 60

/** Sends new messages of the inbox to phones on which the app is closed. Its keys are made at the first start. */
export class PushMessages {
  readonly #saved: Saved
  #timer: NodeJS.Timeout | undefined
  #sending: Promise<void> | undefined

  constructor(
    private readonly file: string,
    private readonly accounts: Pick<Accounts, 'findByUserId'>,
    private readonly hosted: Pick<Hosted, 'ask'>,
    private readonly send = sendNotification,
  ) {
    if (existsSync(file)) this.#saved = JSON.parse(readFileSync(file, 'utf8'))
    else this.#saved = { keys: generateVAPIDKeys(), phones: {}, lastId: null }
    this.#follow()
  }

  get publicKey(): string {
    return this.#saved.keys.publicKey
  }

  /** The token of a phone, which belongs to this account from now on; none for one that can't be reached. */
  subscribe({ id }: Account, subscription: PushSubscription): string | undefined {
    const { endpoint } = subscription
    if (!URL.canParse(endpoint)) return undefined
    const { protocol, hostname, port } = new URL(endpoint)
    if (protocol !== 'https:' || port || !pushHosts.test(hostname)) return undefined
    const token = createHash('sha256').update(endpoint).digest('hex')
    this.#saved.phones[token] = { accountId: id, subscription }
    this.#save()
    this.#follow()
    return token
  }

  /** The phones of an account are those of another one from now on. */
  moveInto(accountId: string, other: string) {
    for (const [token, phone] of Object.entries(this.#saved.phones))
      if (phone.accountId === accountId) this.#saved.phones[token] = { ...phone, accountId: other }
    this.#save()
  }

  forget(accountId: string) {
    for (const [token, phone] of Object.entries(this.#saved.phones))
      if (phone.accountId === accountId) delete this.#saved.phones[token]
    this.#save()
  }

  /** Sends what has been written since the last time. */
  sendNew(): Promise<void> {
    this.#sending ??= this.#sendNew().finally(() => {
      this.#sending = undefined
    })
    return this.#sending
  }

  close() {
    clearInterval(this.#timer)
  }

  async #sendNew(): Promise<void> {
    const { lastId } = this.#saved
    const query = lastId === null ? 'order=id.desc&limit=1' : `id=gt.${lastId}&order=id.asc&limit=100`
    const messages: Message[] = await this.hosted.ask(
      `/rest/v1/system_notifications?select=id,user_id,title,content&${query}`,
    )
    // Noted first: a message that is lost is in the inbox, one that comes again and again is a nuisance.
    const newest = messages.at(-1)?.id ?? lastId ?? 0
    if (newest === lastId) return
    this.#saved.lastId = newest
    this.#save()
    if (lastId !== null) for (const message of messages) await this.#sendToAll(message)
  }

  async #sendToAll({ id, user_id, title, content }: Message) {
    const link = `${settings.TAVRINO_LINK_SCHEME}://notifications/${id}`
    const text = JSON.stringify({ id, title, body: content ?? '', link })
    const vapidDetails = { subject: `mailto:${settings.TAVRINO_SUPPORT_EMAIL}`, ...this.#saved.keys }
    const only = user_id && ((await this.accounts.findByUserId(user_id))?.id ?? 'nobody')
    await Promise.all(
      Object.entries(this.#saved.phones).map(async ([token, { accountId, subscription }]) => {
        if (only && only !== accountId) return
        try {
          await this.send(subscription, text, { vapidDetails, TTL: keptSeconds, timeout: pauseMs })
        } catch (error) {
          const { statusCode } = error as { statusCode?: number }
          if (statusCode === 404 || statusCode === 410)
            delete this.#saved.phones[token] // the learner wants no more
          else console.warn(`A message doesn't reach a phone: ${statusCode ?? 'no answer'}`)
        }
      }),
    )
    this.#save()
  }

  /** Looks for new messages while there is somebody to tell. */
  #follow() {
    if (this.#timer || Object.keys(this.#saved.phones).length === 0) return
    const look = () => this.sendNew().catch((error) => console.warn('New messages can’t be sent:', error))
    this.#timer = setInterval(look, pauseMs).unref()
    void look()
  }

  #save() {
    replaceFile(this.file, JSON.stringify(this.#saved), { mode: 0o600 })
  }
}
