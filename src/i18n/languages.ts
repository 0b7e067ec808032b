interface Language {
  readonly native: string
  readonly english: string
  readonly isRTL?: true
}

/** The languages of the interface and of the dictionary, in the order in which they are offered. */
export const languages = {
  en: { native: 'English', english: 'English' },
  zh_CN: { native: '简体中文', english: 'Simplified Chinese' },
  zh_TW: { native: '繁體中文', english: 'Traditional Chinese' },
  es: { native: 'Español', english: 'Spanish' },
  ja: { native: '日本語', english: 'Japanese' },
  de: { native: 'Deutsch', english: 'German' },
  fr: { native: 'Français', english: 'French' },
  pt: { native: 'Português', english: 'Portuguese' },
  it: { native: 'Italiano', english: 'Italian' },
  ko: { native: '한국어', english: 'Korean' },
  ar: { native: 'العربية', english: 'Arabic', isRTL: true },
  hi: { native: 'हिन्दी', english: 'Hindi' },
  ru: { native: 'Русский', english: 'Russian' },
  uk: { native: 'Українська', english: 'Ukrainian' },
  fa: { native: 'فارسی', english: 'Persian', isRTL: true },
  nl: { native: 'Nederlands', english: 'Dutch' },
  pl: { native: 'Polski', english: 'Polish' },
  tr: { native: 'Türkçe', english: 'Turkish' },
  th: { native: 'ไทย', english: 'Thai' },
  id: { native: 'Bahasa Indonesia', english: 'Indonesian' },
  vi: { native: 'Tiếng Việt', english: 'Vietnamese' },
  sv: { native: 'Svenska', english: 'Swedish' },
  he: { native: 'עברית', english: 'Hebrew', isRTL: true },
} as const satisfies Record<string, Language>

export type LanguageCode = keyof typeof languages

export const languageCodes = Object.keys(languages) as LanguageCode[]

export const isLanguageCode = (code: string): code is LanguageCode => Object.hasOwn(languages, code)

export function isRTL(code: string): boolean {
  return isLanguageCode(code) && 'isRTL' in languages[code]
}

/** The interface language that stands for one of the device's, such as "pt-BR" or "zh-Hans-CN". */
export function getLanguageCodeBySystemLocale(systemLocale: string): LanguageCode {
  let locale: Intl.Locale
  try {
    locale = new Intl.Locale(systemLocale) // also turns old codes into today's, "iw" into "he"
  } catch {
    return 'en'
  }
  if (locale.language === 'zh') return locale.region === 'CN' ? 'zh_CN' : 'zh_TW'
  return isLanguageCode(locale.language) ? locale.language : 'en'
}
