import { logDebug } from '#/base/log'
import { Store } from '#/base/Store'
import type { AppLocalizations } from './AppLocalizations'
import { getLanguageCodeBySystemLocale, type LanguageCode } from './languages'

/** Where the learner's choice is kept; absent while the device's language is followed. */
const preference = 'locale'

interface Preferences {
  get(key: string): unknown
  set(key: string, value: string): boolean
  remove(key: string): void
}

interface State {
  /** The learner's choice, or null while the device's language is followed. */
  readonly selectedLocaleCode: string | null
  /** The language shown, also sent with every request. Null until the app first shows something. */
  readonly requestLocale: string | null
}

/** Which language the interface speaks. */
export class LocaleProvider extends Store<State> {
  constructor(
    private readonly localizations: AppLocalizations,
    private readonly preferences: Preferences,
    private readonly device: { readonly languages: readonly string[] },
  ) {
    const saved = preferences.get(preference)
    super({ selectedLocaleCode: typeof saved === 'string' ? saved : null, requestLocale: null })
  }

  /** The interface language that stands for the device's own. */
  getSystemLocale(): LanguageCode {
    return getLanguageCodeBySystemLocale(this.device.languages[0] ?? 'en')
  }

  /** Settles on the language to show and loads its texts. */
  async resolve(): Promise<void> {
    logDebug(`languageTest...localeResolutionCallback...systemLocale:${this.device.languages[0]}`)
    const requestLocale = this.state.selectedLocaleCode ?? this.getSystemLocale()
    this.update({ requestLocale })
    logDebug(`languageTest...localeResolutionCallback...locale:${requestLocale}`)
    await this.localizations.load(requestLocale)
  }

  /** Shows the language that was chosen in another tab. */
  async follow(): Promise<void> {
    const saved = this.preferences.get(preference)
    const code = typeof saved === 'string' ? saved : null
    if (code === this.state.selectedLocaleCode) return
    this.update({ selectedLocaleCode: code, requestLocale: code ?? this.state.requestLocale })
    if (code !== null) await this.localizations.load(code)
  }

  /** Null goes back to following the device; the language shown then stays until the next start. */
  async setLocale(code: string | null): Promise<void> {
    if (code !== null && code === this.state.selectedLocaleCode) return this.localizations.load(code) // perhaps it failed
    this.update({ selectedLocaleCode: code, requestLocale: code ?? this.state.requestLocale })
    if (code === null) {
      this.preferences.remove(preference)
      return
    }
    this.preferences.set(preference, code)
    await this.localizations.load(code)
  }
}
