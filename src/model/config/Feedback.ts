import {
  array,
  boolean,
  fallback,
  type GenericSchema,
  lazy,
  nullish,
  object,
  pipe,
  string,
  transform,
  unknown,
} from 'valibot'
import { isJsonObject } from '#/base/json'
import { maybe, wholeNumber } from '#/base/schema'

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

export const feedbackSchema: GenericSchema<unknown, Feedback> = pipe(
  object({
    name: maybe(string()),
    title: maybe(string()),
    description: nullish(string(), ''),
    url: nullish(string(), ''),
    method: maybe(string()),
    type: maybe(string()),
    qrUrl: maybe(string()),
    qr_url: maybe(string()),
    children: maybe(
      pipe(
        array(unknown()),
        transform((children) => children.filter(isJsonObject)),
        array(lazy(() => feedbackSchema)),
      ),
    ),
    enabled: fallback(maybe(boolean()), null),
    order: fallback(maybe(wholeNumber), null),
  }),
  transform(({ qr_url, ...channel }) => ({
    ...channel,
    name: channel.name ?? channel.title ?? '',
    qrUrl: channel.qrUrl ?? qr_url,
  })),
)

const contactTypes = ['wechat', 'telegram', 'x', 'twitter', 'contact']
const contactMethods = ['qr', 'link_or_qr', ...contactTypes]

const plain = (text: string | null) => (text ?? '').trim().toLowerCase()

export const Feedback = {
  /** Whether it leads anywhere: some entries only tell something. */
  isReachable: ({ qrUrl, url }: Feedback): boolean => plain(qrUrl) !== '' || plain(url) !== '',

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
