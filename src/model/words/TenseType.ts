import type { TenseRow } from '#/data/databases/dictionary/TenseTable'
import type { TextKey } from '#/i18n/AppLocalizations'

/** What the kinds of verb forms are called. The dictionary knows more kinds of forms, which no page names. */
export const tenseTypes = { p: 'did', d: 'done', i: 'doing' } as const satisfies Record<string, TextKey>

export type TenseType = keyof typeof tenseTypes

export type TenseWord = Pick<TenseRow, 'tenseWord' | 'tenseType'>
