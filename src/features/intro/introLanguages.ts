import type { LanguageCode } from '#/i18n/languages'

/** Those that most learners speak. */
const preferred = ['ja', 'ko', 'es', 'fr', 'de']

const rankOf = (code: string) => (preferred.includes(code) ? preferred.indexOf(code) : preferred.length)

/** The languages to choose from: the one that the app speaks now, the common ones, and the rest as they come. */
export const sortIntroLanguages = (codes: readonly LanguageCode[], current: string | null): readonly LanguageCode[] =>
  codes.toSorted((a, b) => Number(b === current) - Number(a === current) || rankOf(a) - rankOf(b))
