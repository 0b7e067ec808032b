import type { LocaleProvider } from '#/i18n/LocaleProvider'
import type { DictMode } from '#/model/profile/DictMode'
import type { ProfileStore } from '#/model/profile/ProfileStore'
import type { Preferences } from '#/platform/Preferences'
import type { DictUpgrade } from './DictUpgrade'

/** The language that the dictionary gets as soon as its file has come, if the last start couldn't wait for it. */
const awaited = 'dictionary_language_awaited'

/**
 * English definitions alone help a Chinese learner little, so until the first run has been gone through, where a language
 * is chosen, an app or a device in Chinese has the Chinese dictionary. The simplified one comes with the app.
 */
export async function startInChinese(
  profile: Pick<ProfileStore, 'isFirstLaunchApp'>,
  locale: Pick<LocaleProvider, 'state' | 'getSystemLocale'>,
  dictionary: Pick<DictMode, 'dbLanguage' | 'setDbLanguage'>,
  upgrader: Pick<DictUpgrade, 'switchLanguageDict'>,
  preferences: Pick<Preferences, 'get' | 'set' | 'remove'>,
): Promise<void> {
  if (!profile.isFirstLaunchApp) return
  if (dictionary.dbLanguage === 'en_US') {
    const languages = [locale.state.requestLocale, locale.getSystemLocale()]
    const language = languages.find((code) => code?.startsWith('zh_'))
    if (!language) return
    await dictionary.setDbLanguage('zh_CN')
    if (language !== 'zh_CN') preferences.set(awaited, language)
  }
  const language = preferences.get(awaited)
  if (!language) return
  // The learner may have chosen another one meanwhile.
  const isOpen = dictionary.dbLanguage === 'zh_CN' && (await upgrader.switchLanguageDict(language)) === 'failed'
  if (!isOpen) preferences.remove(awaited)
}
