import { type GenericSchema, literal } from 'valibot'
import type { Services } from '#/base/Services'
import { record, wholeNumber } from '#/base/schema'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { dataList } from '#/data/http/DataList'
import { HttpManager, type RequestOptions } from '#/data/http/HttpManager'
import { AppConfig } from '#/model/config/AppConfig'
import { systemNotificationSchema } from './SystemNotification'

const pageSize = 20
/** The session at the hosted backend has ended. */
const sessionEnded = 4001

const done = record({ success: literal(true) })

/** The learner's inbox at the server, which knows the learner by the session at the hosted backend. */
export class SystemNotificationRepository {
  static make = ({ get }: Services) =>
    new SystemNotificationRepository(get(HttpManager), get(AppConfig), get(SupabaseService))

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly config: { readonly bffBaseUrl: string },
    private readonly supabase: Pick<SupabaseService, 'renewSession'>,
  ) {}

  /** The newest first. @param lastListId the last one of the page before. */
  getNotifications(lastListId?: string) {
    const params = { pageSize, ...(lastListId !== undefined && { lastListId }) }
    return this.#ask('', dataList(systemNotificationSchema), { params })
  }

  getUnreadCount = () => this.#ask('/unread-count', record({ unread_count: wholeNumber }))

  getNotification = (id: string) => this.#ask(`/${encodeURIComponent(id)}`, systemNotificationSchema)

  markAsRead = (id: string) => this.#ask(`/${encodeURIComponent(id)}/read`, done, { method: 'PUT' })

  markAllAsRead = () => this.#ask('/read-all', done, { method: 'PUT' })

  /** Says nothing of a failure: the pages have a place for it. An ended session is renewed, once. */
  async #ask<Schema extends GenericSchema>(path: string, schema: Schema, options: RequestOptions = {}) {
    const ask = () =>
      this.http.ask(`${this.config.bffBaseUrl}/api/v1/notifications${path}`, schema, { ...options, showError: false })
    const answer = await ask()
    if (answer.ok || answer.error.code !== sessionEnded || !(await this.supabase.renewSession())) return answer
    return ask()
  }
}
