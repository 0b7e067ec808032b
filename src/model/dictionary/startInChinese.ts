import type { LocaleProvider } from '#/i18n/LocaleProvider'
import type { DictMode } from '#/model/profile/DictMode'
import type { ProfileStore } from '#/model/profile/ProfileStore'
import type { DictUpgrade } from './DictUpgrade'

/**
 * English definitions alone help a Chinese learner little, so until the first run has been gone through, where a language
 * is chosen, an app or a device in Chinese has the Chinese dictionary. The simplified one comes with the app.
 */
export async function startInChinese(
  profile: Pick<ProfileStore, 'isFirstLaunchApp'>,
  locale: Pick<LocaleProvider, 'state' | 'getSystemLocale'>,
  dictionary: Pick<DictMode, 'dbLanguage' | 'setDbLanguage'>,
  upgrader: Pick<DictUpgrade, 'switchLanguageDict'>,
): Promise<void> {
  if (!profile.isFirstLaunchApp || dictionary.dbLanguage !== 'en_US') return
  const languages = [locale.state.requestLocale, locale.getSystemLocale()]
  const language = languages.find((code) => code?.startsWith('zh_'))
  if (!language) return
  await dictionary.setDbLanguage('zh_CN')
  if (language === 'zh_TW') await upgrader.switchLanguageDict(language)
}
