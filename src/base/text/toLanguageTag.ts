/** A language code such as "zh_CN" as the browser writes it, for `lang` attributes and the Intl functions. */
export const toLanguageTag = (code: string) => code.replace('_', '-')
