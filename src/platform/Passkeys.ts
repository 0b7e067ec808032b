import type { JsonObject } from '#/base/json'
import { type Outcome, refusal, success } from '#/base/Outcome'

/**
 * Why there is no passkey: the device can't have any, it holds one for this account already, or nobody confirmed. Browsers
 * don't tell a learner who has called off from a device without the passkey.
 */
export type PasskeyFailure = 'unsupported' | 'excluded' | 'cancelled'

export interface PasskeyAnswer {
  readonly id: string
  readonly rawId: string
  /** What the device signed, and the signature. */
  readonly response: JsonObject
}

/** The device's own passkeys. Questions and answers are the JSON forms of the standard (Web Authentication). */
export abstract class Passkeys {
  static make = (): Passkeys => new BrowserPasskeys()

  abstract readonly isSupported: boolean
  /** Whether the device can make sure that it is its owner, by a screen lock for instance. */
  abstract canAuthenticate(): Promise<boolean>
  /** Makes a passkey and answers with its public half. */
  abstract create(options: JsonObject): Promise<Outcome<PasskeyAnswer, PasskeyFailure>>
  /** Signs a challenge. */
  abstract get(options: JsonObject): Promise<Outcome<PasskeyAnswer, PasskeyFailure>>
}

const failures: Readonly<Record<string, PasskeyFailure>> = {
  InvalidStateError: 'excluded',
  NotSupportedError: 'unsupported',
}

export class BrowserPasskeys extends Passkeys {
  /** A browser refuses a second question while one waits. */
  #waiting = new AbortController()

  get isSupported() {
    return 'PublicKeyCredential' in globalThis
  }

  async canAuthenticate() {
    return this.isSupported && PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable()
  }

  create(options: JsonObject) {
    return this.#ask((signal) => {
      const publicKey = PublicKeyCredential.parseCreationOptionsFromJSON(options as never)
      return navigator.credentials.create({ publicKey, signal })
    })
  }

  get(options: JsonObject) {
    return this.#ask((signal) => {
      const publicKey = PublicKeyCredential.parseRequestOptionsFromJSON(options as never)
      return navigator.credentials.get({ publicKey, signal })
    })
  }

  async #ask(
    question: (signal: AbortSignal) => Promise<Credential | null>,
  ): Promise<Outcome<PasskeyAnswer, PasskeyFailure>> {
    if (!this.isSupported) return refusal('unsupported')
    this.#waiting.abort()
    this.#waiting = new AbortController()
    try {
      const credential = (await question(this.#waiting.signal)) as PublicKeyCredential | null
      return credential ? success(credential.toJSON() as unknown as PasskeyAnswer) : refusal('cancelled')
    } catch (exception) {
      return refusal(failures[(exception as Error).name] ?? 'cancelled')
    }
  }
}
