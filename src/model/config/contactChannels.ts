import { Feedback } from './Feedback'

type Channels = readonly Feedback[]

/** A row of the feedback section: ways to reach the makers, or a link of any kind. */
export type FeedbackRow =
  | { readonly kind: 'contacts'; readonly entry: Feedback | null; readonly channels: Channels }
  | { readonly kind: 'link'; readonly entry: Feedback }

const isEnabled = ({ enabled }: Feedback) => enabled !== false

/** Those without an order come last, all others in theirs. */
const byOrder = (first: Feedback, second: Feedback) => {
  if (first.order === second.order) return 0
  return (first.order ?? Infinity) < (second.order ?? Infinity) ? -1 : 1
}

/** All that is switched on, in its order; groups are replaced by what they hold. */
export const listChannels = (list: Channels | null): Channels =>
  (list ?? [])
    .flatMap((entry) => (entry.children?.length ? entry.children : [entry]))
    .filter(isEnabled)
    .sort(byOrder)

/** The channels of the contact page. */
export const visibleContactItems = (list: Channels | null): Channels =>
  listChannels(list).filter(Feedback.hasContactPayload)

/** All channels that stand for themselves share one row, in the place of the first. */
export function feedbackRows(list: Channels | null): readonly FeedbackRow[] {
  const entries = (list ?? []).filter(isEnabled).sort(byOrder)
  const isGroup = ({ children }: Feedback) => children?.some(isEnabled) ?? false
  const channels = entries.filter((entry) => !isGroup(entry) && Feedback.hasContactPayload(entry))
  return entries.flatMap((entry): FeedbackRow[] => {
    if (isGroup(entry)) return [{ kind: 'contacts', entry, channels: entry.children ?? [] }]
    if (!channels.includes(entry)) return [{ kind: 'link', entry }]
    return entry === channels[0] ? [{ kind: 'contacts', entry: null, channels }] : []
  })
}
