import { isJsonObject, type JsonObject, readList, readText } from '#/base/json'

/** A way to reach the makers of the app, or a group of them. */
export interface Feedback {
  readonly name: string
  readonly title: string | null
  readonly description: string
  readonly url: string
  /** How the channel is reached, for example "qr" or "link_or_qr". */
  readonly method: string | null
  /** The kind of channel, for example "wechat". */
  readonly type: string | null
  readonly qrUrl: string | null
  readonly children: readonly Feedback[] | null
  readonly enabled: boolean | null
  readonly order: number | null
}

const contactTypes = ['wechat', 'telegram', 'x', 'twitter', 'contact']
const contactMethods = ['qr', 'link_or_qr', ...contactTypes]

const plain = (text: string | null) => (text ?? '').trim().toLowerCase()

export const Feedback = {
  fromJson: (json: JsonObject): Feedback => ({
    name: readText(json, 'name') ?? readText(json, 'title') ?? '',
    title: readText(json, 'title'),
    description: readText(json, 'description') ?? '',
    url: readText(json, 'url') ?? '',
    method: readText(json, 'method'),
    type: readText(json, 'type'),
    qrUrl: readText(json, 'qrUrl') ?? readText(json, 'qr_url'),
    children: readList(json, 'children')?.filter(isJsonObject).map(Feedback.fromJson) ?? null,
    enabled: typeof json.enabled === 'boolean' ? json.enabled : null,
    order: Number.isInteger(json.order) ? (json.order as number) : null,
  }),

  /** Whether there is anything to show on the contact page: a QR code, or a link of a known kind. */
  hasContactPayload({ qrUrl, url, method, type }: Feedback): boolean {
    if (plain(qrUrl)) return true
    return plain(url) !== '' && (contactMethods.includes(plain(method)) || contactTypes.includes(plain(type)))
  },

  /** What the icon and the buttons of the channel are chosen by. */
  contactTypeOrName({ type, name }: Feedback): string {
    const kind = plain(type) || plain(name)
    return kind === 'twitter' ? 'x' : kind.replace(/[^a-z0-9]+/g, '_')
  },
}
