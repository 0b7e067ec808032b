import { toLanguageTag } from './toLanguageTag'

/**
 * Keeps what is made for each language of the interface: most Intl objects take longer to make than a row of a list takes
 * to draw.
 */
export function perLanguage<Made>(make: (languageTag: string) => Made): (localeCode: string) => Made {
  const made: Record<string, Made> = {}
  return (localeCode) => {
    made[localeCode] ??= make(toLanguageTag(localeCode))
    return made[localeCode]
  }
}
