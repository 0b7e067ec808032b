import { logHandle } from '#/base/log'
import type { Sprintf, TextKey } from '#/i18n/AppLocalizations'

const userTexts: Readonly<Record<number, TextKey>> = {
  [-1]: 'Network is disconnected, please check your current network status',
  [-2]: 'Network is abnormal, please check your current network configuration',
  403: 'Server exception, please try again later',
  500: 'Server exception, please try again later',
  4001: 'Supabase service authentication failed, please try again later',
}

/** The learner's session with the API. */
export interface ApiSession {
  /** Empty while there is none. */
  readonly token: string | null | undefined
  /** The access token of the hosted backend's session. */
  bearer(): Promise<string | null | undefined>
  /** Settles when the device has its own account, or can't get one now. */
  signIn(): Promise<void>
  /** Called when the server no longer accepts the token. Tells the learner, and settles when the device has signed in anew. */
  logout(): Promise<void>
}

/** Tells the learner of failed requests, and has the session ended once the server no longer accepts it. */
export class FailureNotices {
  /** Sign-ins and sign-outs on their way. */
  #renewals = 0

  constructor(
    private readonly session: ApiSession,
    private readonly localizations: { readonly state: { readonly sprintf: Sprintf } },
    private readonly showToast: (message: string) => void,
  ) {}

  /** The text for a code; empty when it has none of its own. */
  userText(code: number): string {
    const isWithoutAnswer = code > 200 && code < 300 // a status that promises one
    const key = userTexts[isWithoutAnswer ? 500 : code]
    return key ? this.localizations.state.sprintf(key) : ''
  }

  /** @param token the one that the request carried; undefined when it needed none. */
  errorHandle(code: number, text: string, showError: boolean, token: string | undefined) {
    if (code === 401 && token !== undefined) this.#endSession(token)
    else if (showError && text !== '') this.showToast(text)
  }

  /** For a request that left before a new device had its account. False when it has none still. */
  async signIn(): Promise<boolean> {
    if (!this.session.token) await this.session.signIn()
    return Boolean(this.session.token)
  }

  /** Requests that are refused meanwhile belong to the session before, so they end none. */
  async renewSession<Value>(work: () => Promise<Value>): Promise<Value> {
    this.#renewals++
    try {
      return await work()
    } finally {
      this.#renewals--
    }
  }

  #endSession(token: string) {
    if (token === '') return // there was none yet
    if (this.#renewals > 0 || token !== this.session.token) return
    this.renewSession(() => this.session.logout()).catch((exception) => logHandle(exception, 'Sign-out failed'))
  }
}
