import {
  type AuthenticationResponseJSON,
  generateAuthenticationOptions,
  generateRegistrationOptions,
  type RegistrationResponseJSON,
  verifyAuthenticationResponse,
  verifyRegistrationResponse,
} from '@simplewebauthn/server'
import type { ApiDatabase } from '../ApiDatabase'
import type { Account, Accounts } from './Accounts'

/** A passkey as it is kept. Only its owner's device knows the other half of the key. */
export interface StoredPasskey {
  readonly id: string
  readonly publicKey: string
  readonly transports: string[]
  /** What kind of device made it. */
  readonly displayName: string
  readonly counter: number
  readonly createdAt: Date
  readonly lastUsedAt: Date | null
}

/** For whom the passkeys are: the page that asks for them. */
export interface Site {
  readonly origin: string
}

const validMs = 5 * 60_000

/** Makes and checks passkeys. Each challenge serves once, and only for what it was given. */
export class Passkeys {
  constructor(
    private readonly db: ApiDatabase,
    private readonly accounts: Pick<Accounts, 'find'>,
  ) {}

  async of({ id }: Account): Promise<StoredPasskey[]> {
    return this.db.sql<StoredPasskey[]>`select * from passkeys where account_id = ${id} order by created_at`
  }

  async remove({ id }: Account, passkeyId: string) {
    await this.db.sql`delete from passkeys where account_id = ${id} and id = ${passkeyId}`
  }

  async offer(account: Account, site: Site) {
    const options = await generateRegistrationOptions({
      rpName: 'Tavrino',
      rpID: this.#rpId(site),
      userID: new TextEncoder().encode(account.id),
      userName: account.email || account.username,
      userDisplayName: account.username,
      // A device can only hold one for an account: another one would make the first useless.
      excludeCredentials: (await this.of(account)) as { id: string }[],
      authenticatorSelection: {
        authenticatorAttachment: 'platform',
        requireResidentKey: true,
        residentKey: 'required',
        userVerification: 'required',
      },
    })
    await this.#remember(options.challenge, account)
    return options
  }

  async add(account: Account, response: RegistrationResponseJSON, site: Site, displayName: string): Promise<boolean> {
    const { registrationInfo } = await verifyRegistrationResponse({ response, ...this.#expect(site, account) })
    if (!registrationInfo) return false
    const { id, publicKey, counter, transports = [] } = registrationInfo.credential
    const key = { id, publicKey: Buffer.from(publicKey).toString('base64'), transports, displayName, counter }
    // Anybody can learn the id of another's passkey. Whoever took it would keep the owner out.
    const added = await this.db.sql`
      insert into passkeys ${this.db.sql({ ...key, accountId: account.id, createdAt: new Date() })}
      on conflict do nothing returning id`
    return added.length > 0
  }

  /** @param id of the passkey that is wanted; without it the learner chooses. */
  async ask(site: Site, id?: string) {
    const known = id && (await this.#find(id))
    const options = await generateAuthenticationOptions({
      rpID: this.#rpId(site),
      allowCredentials: id ? [{ id, transports: known ? known.transports : ['internal'] }] : undefined,
      userVerification: 'required',
    })
    await this.#remember(options.challenge)
    return options
  }

  /** The account that the passkey opens. */
  async open(response: AuthenticationResponseJSON, site: Site): Promise<Account | undefined> {
    const passkey = await this.#find(response.id)
    if (!passkey) return undefined
    const { id, counter, transports } = passkey
    const publicKey = new Uint8Array(Buffer.from(passkey.publicKey, 'base64'))
    const credential = { id, counter, transports, publicKey }
    const expected = this.#expect(site)
    const { verified, authenticationInfo } = await verifyAuthenticationResponse({ response, credential, ...expected })
    if (!verified) return undefined
    const { newCounter } = authenticationInfo
    await this.db.sql`update passkeys set counter = ${newCounter}, last_used_at = now() where id = ${id}`
    return this.accounts.find(passkey.accountId)
  }

  #rpId({ origin }: Site) {
    return new URL(origin).hostname
  }

  async #find(id: string) {
    const [passkey] = await this.db.sql<(StoredPasskey & { accountId: string })[]>`
      select * from passkeys where id = ${id}`
    return passkey
  }

  /** @param account to which a passkey may be added; without one, the challenge is for signing in. */
  async #remember(challenge: string, account?: Account) {
    const given = { challenge, accountId: account?.id ?? null, validUntil: new Date(Date.now() + validMs) }
    await this.db.sql`delete from passkey_challenges where valid_until <= ${new Date()}`
    await this.db.sql`insert into passkey_challenges ${this.db.sql(given)}`
  }

  #expect(site: Site, account?: Account) {
    return {
      expectedOrigin: site.origin,
      expectedRPID: this.#rpId(site),
      expectedChallenge: async (challenge: string) => {
        const [known] = await this.db.sql<{ accountId: string | null; validUntil: Date }[]>`
          delete from passkey_challenges where challenge = ${challenge} returning account_id, valid_until`
        return known !== undefined && known.accountId === (account?.id ?? null) && known.validUntil > new Date()
      },
    }
  }
}
