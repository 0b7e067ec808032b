import type { JsonObject } from '#/base/json'
import { settings } from '#/base/settings'
import type { ApiSession } from './FailureNotices'
import { type FormFields, formText } from './formText'
import { headerText } from './NetworkAPIHeader'
import { logRequest } from './requestLog'
import { signature, signedFields } from './signature'

export interface RequestContent {
  readonly method?: 'GET' | 'POST' | 'PUT'
  /** The query. */
  readonly params?: FormFields
  readonly form?: FormFields
  readonly json?: JsonObject
  readonly headers?: Readonly<Record<string, string>>
  /** Leaves the learner's session out. */
  readonly skipTokenHeader?: boolean
}

export interface Outgoing {
  readonly method: string
  readonly url: URL
  readonly headers: Headers
  readonly body: string | FormData | undefined
  /** The token that the answer may call expired; undefined where the learner's session plays no part. */
  readonly token: string | undefined
}

export const isDeviceSignIn = (path: string) => path.endsWith('/v1/user/deviceLogin')

/** Signs in or out, or ends the account: the server may refuse the token of now before the answer comes. */
export const changesSession = (path: string) =>
  isDeviceSignIn(path) || /\/v1\/(user\/((email|password)Login|logout|delete)|login\/verification)$/.test(path)

/** An address that makes no sense leads nowhere: the request gets lost like any other. */
const parse = (address: string) => new URL(URL.canParse(address) ? address : 'about:invalid')

/** Addresses and signs the requests of the API. */
export class ApiRequests {
  /**
   * @param addresses where the API lies at the moment: whole addresses, such as "https://api.example.com/api".
   * @param header the headers that go with every request.
   */
  constructor(
    private readonly addresses: { readonly baseUrl: string; readonly bffBaseUrl: string },
    private readonly header: { readonly data: Record<string, string> },
    private readonly session: Pick<ApiSession, 'token' | 'bearer'>,
  ) {}

  async prepare(path: string, content: RequestContent, files?: FormData): Promise<Outgoing> {
    const { method = 'GET', params = {}, form, json, skipTokenHeader } = content
    const url = this.#resolve(path, params)
    const text = form ? formText(form) : json && JSON.stringify(json)
    const headers = new Headers(content.headers)
    if (form) headers.set('Content-Type', 'application/x-www-form-urlencoded')
    if (json) headers.set('Content-Type', 'application/json')
    logRequest(method, url, content.headers, content.params, form ?? json)

    const outgoing = { method, url, headers, body: files ?? text }
    const { baseUrl, bffBaseUrl } = this.addresses
    // Files may lie anywhere, and their hosts have no business with the learner.
    if (![baseUrl, bffBaseUrl].some((address) => parse(address).origin === url.origin))
      return { ...outgoing, token: undefined }

    const token = skipTokenHeader ? undefined : (this.session.token ?? '')
    if (token !== undefined) {
      headers.set('token', headerText(token))
      const bearer = url.href.startsWith(bffBaseUrl) && (await this.session.bearer().catch(() => undefined))
      if (bearer) headers.set('Authorization', `Bearer ${bearer}`)
    }
    for (const [name, value] of Object.entries(this.header.data)) headers.set(name, value)
    const signed = files ? signedFields(files) : (text ?? '')
    headers.set('Signature', signature(url, headers, signed, settings.TAVRINO_SIGNING_SECRET))
    headers.delete('User-Agent') // the browser sets it, to the same text
    return { ...outgoing, token: isDeviceSignIn(path) ? undefined : token }
  }

  #resolve(path: string, params: FormFields): URL {
    const { baseUrl } = this.addresses
    const url = parse(/^https?:/i.test(path) ? path : `${baseUrl.replace(/\/$/, '')}/${path.replace(/^\//, '')}`)
    url.search = [url.search.slice(1), formText(params)].filter(Boolean).join('&')
    return url
  }
}
