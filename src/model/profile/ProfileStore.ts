import { type InferOutput, parse, string } from 'valibot'
import { compareVersion } from '#/base/compareVersion'
import { log, logError } from '#/base/log'
import { Store } from '#/base/Store'
import { jsonObject, maybe, record } from '#/base/schema'
import { version as appVersion } from '#/base/settings'
import type { Site } from '#/model/config/Site'
import type { Preferences } from '#/platform/Preferences'
import type { Secrets } from '#/platform/Secrets'
import { type Profile, profileSchema, storageVersion } from './Profile'
import { User } from './User'

/** The name of both the readable part among the preferences and the rest among the secrets. */
const name = 'profile'

type Keys = InferOutput<typeof keysSchema>
const keysSchema = record({ userId: maybe(string()), token: maybe(string()), supabaseToken: maybe(string()) })

/**
 * The profile, in memory and stored. It lies among the preferences as one readable text, except for what opens the
 * learner's data, the API's token and the session of the hosted backend: those two are among the secrets.
 */
export class ProfileStore extends Store<Profile> {
  #saving: Promise<boolean> = Promise.resolve(true)
  #savedKeys: string | undefined
  #loading: Promise<boolean> | undefined
  /** The stored text as this tab read or wrote it last. Any other is the work of another tab. */
  #text: string | undefined
  /** What was changed since then. */
  #changes: Partial<Profile> = {}

  constructor(
    private readonly preferences: Pick<Preferences, 'get' | 'set'>,
    private readonly secrets: Pick<Secrets, 'getItem' | 'setItem' | 'exclusively'>,
    private readonly site: Site,
  ) {
    super(parse(profileSchema(site), {}))
  }

  get isLogin(): boolean {
    return this.state.user !== null
  }

  /** False for the device's own account. */
  get isUserLogin(): boolean {
    return Boolean(this.state.user?.username)
  }

  get isSupabaseLogin(): boolean {
    const { user } = this.state
    return Boolean(user?.supabaseUserId && User.getSupabaseSessionJsonStr(user))
  }

  get isValidStorage(): boolean {
    return this.state.storageVersionCode === storageVersion
  }

  /** True also for those who know the app only from before its first run was made anew. */
  get isFirstLaunchApp(): boolean {
    const { isFirstOpen, version } = this.state
    return isFirstOpen || version === null || compareVersion(version) < 0
  }

  setFirstLaunchCompleted(): Promise<boolean> {
    return this.change({ version: appVersion, isFirstOpen: false })
  }

  /** Reads what the last run or another tab left; what is changed here meanwhile is added to it. */
  load(): Promise<boolean> {
    this.#loading ??= this.#saving.then(() => this.#load())
    return this.#loading
  }

  /** The one way to change anything: everyone sees it at once, and it is stored. False when storing it failed. */
  change(fields: Partial<Profile>): Promise<boolean> {
    const before = this.state
    this.update(fields)
    if (this.state === before) return this.#saving
    this.#changes = { ...this.#changes, ...fields }
    return this.#loading || this.#isOutdated ? this.load() : this.saveProfile()
  }

  /** Back to what it was before the first launch. */
  reset(): Promise<boolean> {
    return this.change(parse(profileSchema(this.site), {}))
  }

  saveProfile(): Promise<boolean> {
    const { token, user } = this.state
    const keys = JSON.stringify({ userId: user?.id, token, supabaseToken: user?.supabaseToken })
    // Sealing takes a moment. It is asked for first, so that other tabs, which hear of the text at once, wait for the keys.
    const sealing = this.secrets.exclusively(async () => {
      if (keys !== this.#savedKeys) await this.secrets.setItem(name, keys)
      this.#savedKeys = keys
    })
    // No two texts are the same, so that other tabs notice also when only the keys are new.
    const text = JSON.stringify({ ...this.#readable, saveId: crypto.randomUUID() })
    const isSaved = this.preferences.set(name, text)
    if (isSaved) this.#text = text
    this.#changes = {}
    this.#saving = sealing.then(
      () => isSaved,
      (exception) => {
        logError("The profile's keys can't be stored", { exception })
        return false
      },
    )
    return this.#saving
  }

  async #load(): Promise<boolean> {
    let isSaved = await this.#saving
    // Nothing is written before the first change. All this takes a moment, in which there may be more to read or to store.
    for (;;)
      if (this.#isOutdated) await this.#read()
      else if (Object.keys(this.#changes).length > 0) isSaved = await this.saveProfile()
      else break
    this.#loading = undefined // at once: whoever changes something from now on stores it
    return isSaved
  }

  get #isOutdated(): boolean {
    return this.preferences.get(name) !== this.#text
  }

  async #read() {
    const text = this.preferences.get(name)
    this.#text = text
    if (text === undefined) return
    try {
      const json = parse(jsonObject, JSON.parse(text))
      const profile = await this.#addKeys(parse(profileSchema(this.site), json), json.user === null)
      this.update({ ...profile, ...this.#changes })
      log(`profile:${JSON.stringify(this.#readable)}`)
    } catch (exception) {
      logError('Global.init profile load error...', { exception })
    }
  }

  /** Without the keys. */
  get #readable(): Profile {
    const { user } = this.state
    return { ...this.state, token: null, user: user && { ...user, supabaseToken: null } }
  }

  /**
   * The app may have ended between the two writes. The token then counts, and the server tells again whose it is; but a
   * sign-out has to hold.
   */
  async #addKeys(profile: Profile, isSignedOut: boolean): Promise<Profile> {
    const keys = await this.#readKeys()
    if (isSignedOut && keys.userId) return profile
    const user = profile.user?.id === keys.userId ? profile.user : null
    return { ...profile, token: keys.token, user: user && { ...user, supabaseToken: keys.supabaseToken } }
  }

  async #readKeys(): Promise<Keys> {
    try {
      this.#savedKeys = (await this.secrets.exclusively(() => this.secrets.getItem(name))) ?? undefined
      return parse(keysSchema, JSON.parse(this.#savedKeys ?? '{}'))
    } catch (exception) {
      logError("The profile's keys are unreadable", { exception: exception instanceof Error && exception.name })
      return parse(keysSchema, {})
    }
  }
}
