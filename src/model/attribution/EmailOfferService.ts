import { type InferOutput, number, string, unknown } from 'valibot'
import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { list, read, record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'
import { appScheme, productHosts } from '#/model/links/productHosts'
import { Device } from '#/platform/Device'
import { Preferences } from '#/platform/Preferences'
import { EmailOfferParams, emailOfferSchema } from './EmailOfferParams'

const keys = {
  offer: 'email_offer',
  installId: 'tavrino.attribution.install_id.v1',
  reported: 'tavrino.attribution.reported_event_ids.v1',
}
const rememberedReports = 32
const dayMs = 24 * 60 * 60 * 1000
/** What names only a campaign is soon forgotten. */
const longestDays = { attribution: 30, campaign: 1 }

type CapturedOffer = InferOutput<typeof offerSchema>
const offerSchema = record({
  params: emailOfferSchema,
  savedAt: number(),
  /** Of the link. The same one, opened again, is no other way. */
  fingerprint: string(),
})

/** Tells the server once by which link or invitation a learner came. */
export class EmailOfferService {
  static make = ({ get }: Services) =>
    new EmailOfferService(get(HttpManager), get(Preferences), get(Clock), [...productHosts, get(Device).address.host])

  #report: Promise<boolean> = Promise.resolve(false)

  /** @param hosts of links that are believed. */
  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'getJson' | 'setJson' | 'remove'>,
    private readonly clock: Pick<Clock, 'now'>,
    private readonly hosts: readonly string[],
  ) {}

  /** Keeps what a link says of the way by which the learner comes. The newest link counts. */
  readonly captureUri = (link: string): void => {
    if (!URL.canParse(link)) return
    const url = new URL(link)
    const isTrusted = url.protocol === appScheme || (/^https?:$/.test(url.protocol) && this.hosts.includes(url.host))
    const said = EmailOfferParams.fromUri(url)
    if (!isTrusted || !EmailOfferParams.hasAny(said)) return
    const fingerprint = `${url.protocol}//${url.host}${url.pathname}?${new URLSearchParams(said)}`
    if (this.#offer?.fingerprint === fingerprint) return
    const savedAt = this.clock.now()
    const params: EmailOfferParams = {
      eventId: crypto.randomUUID(),
      installId: this.#installId,
      evidenceType: 'deep_link',
      capturedAt: new Date(savedAt).toISOString(),
      ...((said.inviteCode || said.kolCode) && { source: 'referral' }),
      ...said,
    }
    this.preferences.setJson(keys.offer, { params, savedAt, fingerprint } satisfies CapturedOffer)
  }

  /** Whether the server knows now. What fails is tried again at the next start or sign-in. */
  reportCachedAttribution(): Promise<boolean> {
    this.#report = this.#report.then(() => this.#send()) // else two of them would tell the same
    return this.#report
  }

  clear() {
    this.preferences.remove(keys.offer)
  }

  async #send(): Promise<boolean> {
    const { params } = this.#offer ?? {}
    if (!params?.eventId || !EmailOfferParams.hasAttribution(params)) return false
    const { eventId } = params
    if (this.#reported.includes(eventId)) return true
    const options = { method: 'POST', json: params, showError: false } as const
    const { ok } = await this.http.ask('/v1/marketing/attributions', unknown(), options)
    if (ok) this.preferences.setJson(keys.reported, [...this.#reported, eventId].slice(-rememberedReports))
    return ok
  }

  /** What was kept and isn't too old. */
  get #offer(): CapturedOffer | undefined {
    const kept = read(offerSchema, this.preferences.getJson(keys.offer))
    if (!kept.ok) return undefined
    const { params, savedAt } = kept.value
    const ageMs = this.clock.now() - savedAt
    const days = longestDays[EmailOfferParams.hasAttribution(params) ? 'attribution' : 'campaign']
    if (ageMs >= 0 && ageMs <= days * dayMs) return kept.value
    this.clear()
    return undefined
  }

  get #reported(): readonly string[] {
    const known = read(list(string()), this.preferences.getJson(keys.reported))
    return known.ok ? known.value : []
  }

  /** The same for as long as the app is on this device. */
  get #installId(): string {
    const known = this.preferences.get(keys.installId)
    if (known) return known
    const id = crypto.randomUUID()
    this.preferences.set(keys.installId, id)
    return id
  }
}
