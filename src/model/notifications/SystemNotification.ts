import { boolean, type InferOutput, nullish, pipe, string, transform } from 'valibot'
import { jsonObject, maybe, record, textForm, wholeNumber } from '#/base/schema'

/** Now, when the server says nothing that can be read. */
const time = pipe(
  nullish(string(), ''),
  transform((text) => {
    const time = new Date(text)
    return Number.isNaN(time.getTime()) ? new Date() : time
  }),
)

/** A message from the makers of the app. */
export type SystemNotification = InferOutput<typeof systemNotificationSchema>
export const systemNotificationSchema = record({
  id: pipe(
    textForm,
    transform((id) => id ?? ''),
  ),
  /** Null for a message to everybody. */
  user_id: maybe(string()),
  title: nullish(string(), ''),
  /** Plain text. */
  content: maybe(string()),
  type: nullish(string(), 'system'),
  is_read: nullish(boolean(), false),
  /** 1 is raised, 2 urgent, anything else normal. */
  priority: nullish(wholeNumber, 0),
  metadata: maybe(jsonObject),
  created_at: time,
  updated_at: time,
})
