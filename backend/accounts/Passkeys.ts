import {
  type AuthenticationResponseJSON,
  generateAuthenticationOptions,
  generateRegistrationOptions,
  type RegistrationResponseJSON,
  verifyAuthenticationResponse,
  verifyRegistrationResponse,
} from '@simplewebauthn/server'
import type { Account, Accounts } from './Accounts'

/** A passkey as it is kept. Only its owner's device knows the other half of the key. */
export interface StoredPasskey {
  readonly id: string
  readonly publicKey: string
  readonly transports: string[]
  /** What kind of device made it. */
  readonly displayName: string
  readonly createTime: string
  counter: number
  lastUserTime: string
}

/** For whom the passkeys are: the page that asks for them. */
export interface Site {
  readonly origin: string
}

const validMs = 5 * 60_000

/** Makes and checks passkeys. Each challenge serves once, and only for what it was given. */
export class Passkeys {
  /** By challenge: for which account a passkey may be added, or "" to sign in. */
  readonly #challenges = new Map<string, { readonly accountId: string; readonly validUntil: number }>()

  constructor(private readonly accounts: Accounts) {}

  async offer(account: Account, site: Site) {
    const options = await generateRegistrationOptions({
      rpName: 'Tavrino',
      rpID: this.#rpId(site),
      userID: new TextEncoder().encode(account.id),
      userName: account.email || account.username,
      userDisplayName: account.username,
      // A device can only hold one for an account: another one would make the first useless.
      excludeCredentials: this.accounts.passkeysOf(account),
      authenticatorSelection: {
        authenticatorAttachment: 'platform',
        requireResidentKey: true,
        residentKey: 'required',
        userVerification: 'required',
      },
    })
    this.#remember(options.challenge, account.id)
    return options
  }

  async add(account: Account, response: RegistrationResponseJSON, site: Site, displayName: string): Promise<boolean> {
    const { registrationInfo } = await verifyRegistrationResponse({ response, ...this.#expect(site, account.id) })
    if (!registrationInfo) return false
    const { id, publicKey, counter, transports = [] } = registrationInfo.credential
    // Anybody can learn the id of another's passkey. Whoever took it would keep the owner out.
    if (this.accounts.findPasskey(id)) return false
    const createTime = new Date().toISOString()
    const key = Buffer.from(publicKey).toString('base64')
    this.accounts.addPasskey(account, {
      ...{ id, publicKey: key, transports, displayName, createTime, counter, lastUserTime: '' },
    })
    return true
  }

  /** @param id of the passkey that is wanted; without it the learner chooses. */
  async ask(site: Site, id?: string) {
    const known = id && this.accounts.findPasskey(id)?.passkey
    const options = await generateAuthenticationOptions({
      rpID: this.#rpId(site),
      allowCredentials: id ? [{ id, transports: known ? known.transports : ['internal'] }] : undefined,
      userVerification: 'required',
    })
    this.#remember(options.challenge, '')
    return options
  }

  /** The account that the passkey opens. */
  async open(response: AuthenticationResponseJSON, site: Site): Promise<Account | undefined> {
    const found = this.accounts.findPasskey(response.id)
    if (!found) return undefined
    const { account, passkey } = found
    const { id, counter, transports } = passkey
    const publicKey = new Uint8Array(Buffer.from(passkey.publicKey, 'base64'))
    const credential = { id, counter, transports, publicKey }
    const expected = this.#expect(site, '')
    const { verified, authenticationInfo } = await verifyAuthenticationResponse({ response, credential, ...expected })
    if (!verified) return undefined
    this.accounts.countUse(passkey, authenticationInfo.newCounter)
    return account
  }

  #rpId({ origin }: Site) {
    return new URL(origin).hostname
  }

  #remember(challenge: string, accountId: string) {
    const now = Date.now()
    for (const [other, { validUntil }] of this.#challenges) if (validUntil <= now) this.#challenges.delete(other)
    this.#challenges.set(challenge, { accountId, validUntil: now + validMs })
  }

  #expect(site: Site, accountId: string) {
    return {
      expectedOrigin: site.origin,
      expectedRPID: this.#rpId(site),
      expectedChallenge: (challenge: string) => {
        const known = this.#challenges.get(challenge)
        this.#challenges.delete(challenge)
        return known !== undefined && known.accountId === accountId && known.validUntil > Date.now()
      },
    }
  }
}
