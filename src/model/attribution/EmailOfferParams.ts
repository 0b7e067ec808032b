import { pipe, string, transform, record as valuesByName } from 'valibot'

/** By which names a link tells each part. The first one that says something counts. */
const names = {
  eventId: ['event_id', 'eventId'],
  anonymousId: ['anonymous_id', 'anonymousId'],
  acquisitionId: ['acquisition_id', 'acquisitionId'],
  installId: ['install_id', 'installId'],
  source: ['utm_source', 'source'],
  medium: ['utm_medium', 'medium'],
  campaign: ['utm_campaign', 'campaign', 'campaign_id'],
  content: ['utm_content', 'content'],
  term: ['utm_term', 'term'],
  creativeId: ['creative_id', 'creativeId'],
  clickId: ['click_id', 'gclid', 'gbraid', 'wbraid', 'fbclid', 'ttclid'],
  clickIdType: ['click_id_type', 'clickIdType'],
  inviteCode: ['inviteCode', 'invite_code', 'ref'],
  kolCode: ['kol_code', 'kolCode'],
  campaignLinkId: ['campaign_link_id', 'campaignLinkId'],
  evidenceType: ['evidence_type', 'evidenceType'],
  capturedAt: ['captured_at', 'capturedAt'],
} as const

/** Where a learner came from: a campaign, an advertisement, an invitation. The API reads it as it is. */
export type EmailOfferParams = Readonly<Partial<Record<keyof typeof names, string>>>

export const emailOfferSchema = pipe(
  valuesByName(string(), string()),
  transform((params): EmailOfferParams => params),
)

const advertisers = ['gclid', 'gbraid', 'wbraid', 'fbclid', 'ttclid']

export const EmailOfferParams = {
  /** What a link says behind its "?" and, with more weight, behind its "#". */
  fromUri({ searchParams, hash }: URL): EmailOfferParams {
    const all = { ...Object.fromEntries(searchParams), ...Object.fromEntries(new URLSearchParams(hash.slice(1))) }
    const find = (keys: readonly string[]) => keys.map((key) => all[key]?.trim()).find(Boolean)
    const found = Object.entries(names).map(([field, keys]) => [field, find(keys)] as const)
    const clickIdType = find(names.clickIdType) ?? advertisers.find((name) => all[name]?.trim())
    return Object.fromEntries([...found, ['clickIdType', clickIdType]].filter(([, value]) => value))
  },

  /** Whether it is worth a report. */
  hasAttribution: ({ source, clickId, inviteCode, kolCode, campaignLinkId }: EmailOfferParams): boolean =>
    Boolean(source || clickId || inviteCode || kolCode || campaignLinkId),

  /** Whether it says anything. */
  hasAny: (params: EmailOfferParams): boolean => Boolean(params.campaign) || EmailOfferParams.hasAttribution(params),
}
