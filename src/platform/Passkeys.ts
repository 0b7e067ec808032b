import {
  type AuthenticationResponseJSON,
  browserSupportsWebAuthn,
  platformAuthenticatorIsAvailable,
  type RegistrationResponseJSON,
  startAuthentication,
  startRegistration,
} from '@simplewebauthn/browser'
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
  get isSupported() {
    return browserSupportsWebAuthn()
  }

  async canAuthenticate() {
    return platformAuthenticatorIsAvailable()
  }

  create(options: JsonObject) {
    return this.#ask(() => startRegistration({ optionsJSON: options as never }))
  }

  get(options: JsonObject) {
    return this.#ask(() => startAuthentication({ optionsJSON: options as never }))
  }

  async #ask(
    question: () => Promise<RegistrationResponseJSON | AuthenticationResponseJSON>,
  ): Promise<Outcome<PasskeyAnswer, PasskeyFailure>> {
    if (!this.isSupported) return refusal('unsupported')
    try {
      return success((await question()) as unknown as PasskeyAnswer)
    } catch (exception) {
      return refusal(failures[(exception as Error).name] ?? 'cancelled')
    }
  }
}
