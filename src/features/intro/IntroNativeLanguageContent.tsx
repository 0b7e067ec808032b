import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { toLanguageTag } from '#/base/text/toLanguageTag'
import { LocaleProvider } from '#/i18n/LocaleProvider'
import { type LanguageCode, languages } from '#/i18n/languages'
import { useSprintf } from '#/i18n/react'
import { DictMode } from '#/model/profile/DictMode'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { IntroCard, IntroStep } from './IntroStep'
import { sortIntroLanguages } from './introLanguages'

interface IntroNativeLanguageContentProps {
  selected: string | undefined
  onSelect: (code: LanguageCode) => void
}

export function IntroNativeLanguageContent({ selected, onSelect }: IntroNativeLanguageContentProps) {
  const sprintf = useSprintf()
  const dictionary = useService(DictMode)
  const locale = useService(LocaleProvider)
  const [first] = useState(locale.state.requestLocale) // they keep their order when the app changes its language
  useStore(useService(ProfileStore), (state) => state.appConfigInfo) // on a slow network it is still on its way
  const codes = sortIntroLanguages(Object.keys(dictionary.getSupportedLanguages()) as LanguageCode[], first)
  return (
    <IntroStep
      title={sprintf('intro_native_language_title')}
      subtitle={sprintf('Choose your native language to help AI provide more accurate understanding assistance')}
    >
      {codes.map((code) => {
        const { native, english } = languages[code]
        const translated = sprintf(english)
        return (
          <IntroCard
            key={code}
            title={native}
            lang={toLanguageTag(code)}
            description={translated === native ? undefined : translated}
            isSelected={code === selected}
            onTap={() => onSelect(code)}
          />
        )
      })}
    </IntroStep>
  )
}
