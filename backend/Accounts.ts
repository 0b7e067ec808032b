import { createHash, randomBytes, randomUUID } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'

/** An account as the app reads it. Without a user name it is the one that a device got by itself. */
export interface Account {
  id: string
  username: string
  avatarUrl: string | null
  email: string | null
  vocabularyLevel: string | null
  learningGoal: string | null
  uuid: string | null
  passkeys: object[] | null
  /** Who it is in the hosted project; known since its first session there. */
  supabaseUserId: string | null
  /** The ways to sign in, separated by commas. */
  loginType: string | null
}

interface Saved {
  accounts: Record<string, Account>
  /** Device id to account id. */
  devices: Record<string, string>
  /** Digest of a token to account id: who reads the file can't sign in with it. */
  tokens: Record<string, string>
}

const digest = (token: string) => createHash('sha256').update(token).digest('hex')

/** The accounts and who is signed in to them, in one small file. */
export class Accounts {
  readonly #saved: Saved
  #shared: Account | undefined
  #isClosed = false

  constructor(private readonly file: string) {
    this.#saved = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : { accounts: {}, devices: {}, tokens: {} }
  }

  /** The account that belongs to a device; its first question makes one. */
  ofDevice(deviceId: string): Account {
    const known = this.#saved.accounts[this.#saved.devices[deviceId] ?? '']
    if (known) return known
    const account = this.#shared ?? this.#add()
    this.#saved.devices[deviceId] = account.id
    this.#save()
    return account
  }

  /** For tests: from now on every new device belongs to the oldest account, or to one that is made for them. */
  share(): Account {
    this.#shared ??= Object.values(this.#saved.accounts)[0] ?? this.#add()
    return this.#shared
  }

  #add(): Account {
    const id = randomUUID()
    const account: Account = {
      id,
      username: '',
      avatarUrl: null,
      email: null,
      vocabularyLevel: null,
      learningGoal: null,
      uuid: id,
      passkeys: null,
      supabaseUserId: null,
      loginType: null,
    }
    this.#saved.accounts[id] = account
    return account
  }

  signIn(account: Account): string {
    const token = randomBytes(32).toString('base64url')
    this.#saved.tokens[digest(token)] = account.id
    this.#save()
    return token
  }

  find(id: string): Account | undefined {
    return this.#saved.accounts[id]
  }

  signedIn(token: string): Account | undefined {
    return this.#saved.accounts[this.#saved.tokens[digest(token)] ?? '']
  }

  change(account: Account, fields: Partial<Omit<Account, 'id'>>) {
    if (Object.entries(fields).every(([name, value]) => account[name as keyof Account] === value)) return
    Object.assign(account, fields)
    this.#save()
  }

  signOutEverybody() {
    this.#saved.tokens = {}
    this.#save()
  }

  /** What is still being answered when the backend ends is no longer kept. */
  close() {
    this.#isClosed = true
  }

  #save() {
    if (this.#isClosed) return
    writeFileSync(`${this.file}.new`, JSON.stringify(this.#saved, null, 2))
    renameSync(`${this.file}.new`, this.file)
  }
}
