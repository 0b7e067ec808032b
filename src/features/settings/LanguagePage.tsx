import { useService, useStore } from '#/base/react'
import { LocaleProvider } from '#/i18n/LocaleProvider'
import { isLanguageCode, type LanguageCode, languageCodes, languages } from '#/i18n/languages'
import { useSprintf } from '#/i18n/react'
import { RemoteConfig } from '#/model/config/RemoteConfig'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import { LinkRow, Section } from './Section'

/** Where the learner chooses the language of the interface. */
export function LanguagePage() {
  const sprintf = useSprintf()
  const locale = useService(LocaleProvider)
  const remoteConfig = useService(RemoteConfig)
  const sheets = useService(Sheets)
  const current = useStore(locale, (state) => state.requestLocale) ?? 'en'

  const chooseLanguage = async () => {
    const code = await sheets.showOptionsPicker({
      title: sprintf('Interface Language'),
      options: getOffer(locale.getSystemLocale()).map((code) => ({
        value: code,
        title: languages[code].native,
        subtitle: languages[code].english,
      })),
      selected: current as LanguageCode,
    })
    if (!code) return
    await locale.setLocale(code)
    void remoteConfig.pullRemoteConfigData() // its texts come in the language of the request
  }

  return (
    <BasePage title={`App ${sprintf('Language')}`} leading={<BackIconPanel />}>
      <Section title={sprintf('Interface Language')}>
        <LinkRow title={isLanguageCode(current) ? languages[current].native : ''} onClick={chooseLanguage} />
      </Section>
    </BasePage>
  )
}

/** English first, then the device's language: the ones that most learners look for. */
function getOffer(systemLocale: LanguageCode): LanguageCode[] {
  return [...new Set<LanguageCode>(['en', systemLocale, ...languageCodes])]
}
