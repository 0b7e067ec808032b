import { Clock } from '#/base/Clock'
import { isJsonObject, type JsonObject } from '#/base/json'
import { log, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { Preferences } from '#/platform/Preferences'
import type { Setting, Settings } from './StoredSettings'
import { accountSettings } from './StudySettingsService'
import { typingSettings } from './typingSettings'

const tag = 'UserSettingsSync'

/** How the two columns of the learner's row name what lies among the preferences. */
const columns = {
  study_settings: accountSettings,
  typing_settings: {
    'audio.keySoundEnabled': typingSettings.keySoundEnabled,
    'audio.wordChangeSoundEnabled': typingSettings.wordChangeSoundEnabled,
    'dictation.enabled': typingSettings.dictationEnabled,
    'dictation.mode': typingSettings.dictationMode,
    'dictation.longPressHintEnabled': typingSettings.longPressHintEnabled,
    'display.style': typingSettings.displayStyle,
  },
} as const satisfies Record<string, Settings>

const entries = Object.entries(columns).flatMap(([column, settings]) =>
  Object.entries(settings).map(([name, setting]) => ({ path: [column, ...name.split('.')], setting })),
)

/** An unknown order, as a newer version of the app may have, mixes the words. */
const unknownOrder = { word_display_order: 'WordDisplayOrderOption.mixed' } as Readonly<Record<string, string>>

/** What the learner changed and the account doesn't know yet: their keys, after the learner's id. */
const unsentKey = 'unsent_user_settings'

const saveDelayMs = 2000

/**
 * The learner's settings follow the account from device to device. What was changed here and hasn't been sent yet wins over
 * the account's, all else is taken from it; and nothing is sent before the account's own settings have been read.
 */
export class UserSettingsSyncService {
  static make = ({ get }: Services) => new UserSettingsSyncService(get(Preferences), get(SupabaseService), get(Clock))

  #loadedFor: string | undefined
  #isImporting = false
  /** Counts the changes, for those that come while others are being sent. */
  #changes = 0
  #stopWaiting: Off | undefined

  constructor(
    private readonly preferences: Preferences,
    private readonly supabase: Pick<SupabaseService, 'ask' | 'learner'>,
    private readonly clock: Pick<Clock, 'after'>,
  ) {}

  /** Notices from now on what the learner changes. */
  start() {
    const keys = new Set<string>(entries.map(({ setting }) => setting.key))
    this.preferences.onChange((key) => {
      if (!keys.has(key) || this.#isImporting) return
      this.#changes++
      this.#unsent = new Set([...this.#unsent, key])
      this.scheduleSave()
    })
  }

  /** Takes over the settings of the account. False when they can't be read now. */
  async loadAndApplyServerSettings(): Promise<boolean> {
    const { userId } = this.supabase.learner
    if (!userId) return false
    const answer = await this.supabase.ask((client) =>
      client.from('user_settings').select('study_settings,typing_settings').eq('user_id', userId).maybeSingle(),
    )
    if (!answer.ok) {
      logWarning(`The account's settings can't be read: ${answer.error.message}`, { tag })
      return false
    }
    if (userId !== this.supabase.learner.userId) return false
    if (isJsonObject(answer.value)) this.#import(answer.value)
    this.#loadedFor = userId
    if (this.#unsent.size > 0) this.scheduleSave()
    return true
  }

  /** Sends all settings two seconds after the last change. */
  scheduleSave() {
    this.#stopWaiting?.()
    this.#stopWaiting = this.clock.after(saveDelayMs, () => void this.saveToServer())
  }

  /** False when it has to be tried again: with the next change, or when the app comes back. */
  async saveToServer(): Promise<boolean> {
    const { userId } = this.supabase.learner
    if (!userId) return false
    if (this.#loadedFor !== userId) return this.loadAndApplyServerSettings()
    const sent = this.#changes
    const answer = await this.supabase.ask((client) =>
      client.from('user_settings').upsert({ user_id: userId, ...this.#export() }, { onConflict: 'user_id' }),
    )
    if (!answer.ok) {
      logWarning(`The settings can't be saved: ${answer.error.message}`, { tag })
      return false
    }
    if (sent === this.#changes) this.#unsent = new Set()
    log('The account has the settings', { tag })
    return true
  }

  get #unsent(): ReadonlySet<string> {
    const [userId, ...keys] = this.preferences.get(unsentKey)?.split(' ') ?? []
    return new Set(userId === this.supabase.learner.userId ? keys : [])
  }

  set #unsent(keys: ReadonlySet<string>) {
    if (keys.size > 0) this.preferences.set(unsentKey, [this.supabase.learner.userId ?? '', ...keys].join(' '))
    else this.preferences.remove(unsentKey)
  }

  #export(): JsonObject {
    const row: Record<string, unknown> = {}
    for (const { path, setting } of entries) {
      const { key, usual, prefix = '' } = setting as Setting<string | number | boolean>
      const stored = typeof usual === 'string' ? this.preferences.get(key) : this.preferences.getJson(key)
      const value = typeof stored === typeof usual ? stored : typeof usual === 'string' ? prefix + usual : usual
      put(row, path, value)
    }
    return row
  }

  /** A damaged value costs only itself. */
  #import(row: JsonObject) {
    const unsent = this.#unsent
    this.#isImporting = true
    for (const { path, setting } of entries) {
      const { key, usual, options, prefix = '' } = setting as Setting<string | number | boolean>
      const value = path.reduce<unknown>((part, name) => (isJsonObject(part) ? part[name] : undefined), row)
      if (typeof value !== typeof usual || unsent.has(key)) continue
      const isKnown = !options || options.some((option) => prefix + option === value)
      this.preferences.set(key, isKnown ? String(value) : (unknownOrder[key] ?? prefix + usual))
    }
    this.#isImporting = false
  }
}

function put(object: Record<string, unknown>, [name = '', ...inner]: readonly string[], value: unknown) {
  if (inner.length === 0) {
    object[name] = value
    return
  }
  object[name] ??= {}
  put(object[name] as Record<string, unknown>, inner, value)
}
