import type { LocaleProvider } from '#/i18n/LocaleProvider'
import type { DictMode } from '#/model/profile/DictMode'
import type { ProfileStore } from '#/model/profile/ProfileStore'

/**
 * English definitions alone help a Chinese learner little, so until the first run has been gone through, where a language
 * is chosen, an app or a device in Chinese has the Chinese dictionary, whose first words come with the app.
 */
export async function startInChinese(
  profile: Pick<ProfileStore, 'isFirstLaunchApp'>,
  locale: Pick<LocaleProvider, 'state' | 'getSystemLocale'>,
  dictionary: Pick<DictMode, 'dbLanguage' | 'setDbLanguage'>,
): Promise<void> {
  if (!profile.isFirstLaunchApp || dictionary.dbLanguage !== 'en_US') return
  const languages = [locale.state.requestLocale, locale.getSystemLocale()]
  const language = languages.find((code) => code?.startsWith('zh_'))
  if (language) await dictionary.setDbLanguage(language)
}
