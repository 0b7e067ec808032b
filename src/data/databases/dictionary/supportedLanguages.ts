import { languages } from '#/i18n/languages'

const { en: _, ...others } = languages

/**
 * The languages with a translation database, by their own names: those of the interface, except for English, which is the
 * dictionary's own.
 */
export const supportedLanguages: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(others).map(([code, { native }]) => [code, native]),
)
